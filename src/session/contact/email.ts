/** Turkish keyboards write "İ" as capital of "i". JavaScript makes it an "i" with a second, invisible dot. */
export const normalizeEmail = (text: string): string => text.trim().toLowerCase().replaceAll('i\u0307', 'i');

const longest = 254;
const foreign = '\\u00A0-\\uD7FF\\uF900-\\uFDCF\\uFDF0-\\uFFEF';
const atom = `[a-z\\d!#$%&'*+\\-/=?^_\`{|}~${foreign}]+`;
const letter = `[a-z${foreign}]`;
const sign = `[a-z\\d${foreign}]`;
const inside = `[a-z\\d\\-._~${foreign}]*`;

/**
 * `name@place.end`, or a quoted name. The domain is matched in one pass: with nested repetition, matching time would double
 * with every label.
 */
const address = new RegExp(
  `^(?:${atom}(?:\\.${atom})*|"(?:[^"\\\\\\r\\n]|\\\\[^\\r\\n])*")@${sign}(?:${inside}${sign})?\\.${letter}(?:${inside}${letter})?$`,
);

export function isEmail(text: string): boolean {
  return text.length <= longest && address.test(normalizeEmail(text));
}
