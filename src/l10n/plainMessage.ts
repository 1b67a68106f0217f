export type MessageValues = Readonly<Record<string, string | number>>;
export type Message = (values: MessageValues) => string;

/** Only names in braces: no plural, select or quoted brace. */
export const isPlain = (text: string): boolean => /^(?:[^{}']|'(?![{}'])|\{\w+\})*$/.test(text);

export const namesIn = (plainText: string): string[] => [...plainText.matchAll(/\{(\w+)\}/g)].map(([, name = '']) => name);

/** Covers almost every message with arguments, and is much faster than a full formatter. */
export function plainMessage(text: string): Message {
  const [start = '', ...rest] = text.split(/\{(\w+)\}/);
  return (values) => {
    let filled = start;
    for (let i = 0; i < rest.length; i += 2) filled += `${values[rest[i] ?? ''] ?? ''}${rest[i + 1] ?? ''}`;
    return filled;
  };
}
