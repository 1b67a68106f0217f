import { latinDigits } from './latinDigits';

interface NumberForm {
  /** Decimal separator of the user's language. */
  readonly separator: string;
  /** How many decimals the number may have: with less than three, three digits after a separator are a group. */
  readonly digits: number;
}

const isGrouped = (text: string, group: string): boolean => new RegExp(`^[1-9]\\d{0,2}(\\${group}\\d{3})+$`).test(text);

/** Removes group separators; undefined if the separators make no number. */
function ungrouped(text: string, { separator, digits }: NumberForm): string | undefined {
  const marks = text.replace(/\d/g, '');
  const [first = '', last = ''] = [marks.charAt(0), marks.slice(-1)];
  if (marks.length === 1) {
    // Some keyboards only have the other language's separator. It groups if more digits follow than the number has decimals.
    const groups = first !== separator && digits < 3 && isGrouped(text, first);
    return text.replace(first, groups ? '' : '.');
  }
  if (first === last) return marks === '' || isGrouped(text, first) ? text.replaceAll(first, '') : undefined;
  const [whole = '', decimals, ...more] = text.split(last);
  return more.length === 0 && isGrouped(whole, first) ? `${whole.replaceAll(first, '')}.${decimals}` : undefined;
}

/**
 * Parses a typed or pasted number into plain text: "2,330.50" and "2.330,50" both give "2330.50". All decimals are kept, even if
 * there are too many. An empty text stays empty; text that is not a number gives undefined, never a part of it.
 */
export function readNumber(text: string, form: NumberForm): string | undefined {
  const plain = latinDigits(text)
    .replace(/^[\s\p{Cf}\p{Sc}]+|[\s\p{Cf}\p{Sc}]+$/gu, '')
    .replace(/(\d)[\s'’](?=\d{3}(?!\d))/g, '$1');
  const number = /^[\d.,]*$/.test(plain) ? ungrouped(plain, form) : undefined;
  if (!number) return number;
  const [whole = '', decimals] = number.split('.');
  const start = whole.replace(/^0+(?=\d)/, '');
  return decimals === undefined ? start : `${start || '0'}.${decimals}`;
}
