import { optionalText, required } from './json';

const codeOf = (text: string): string => (text.trim() === '$' ? 'USD' : text.trim().toUpperCase());

/** ISO code of a currency. Some records have the dollar by its sign, others a code in small letters. */
export const readCurrencyCode = (value: unknown, method = 'currency'): string => codeOf(required(value, 'string', method));

export function optionalCurrencyCode(value: unknown, method = 'currency'): string | undefined {
  const text = optionalText(value, method);
  return text === undefined ? undefined : codeOf(text);
}
