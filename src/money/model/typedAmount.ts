import { latinDigits } from '../../l10n/latinDigits';

/**
 * What a typed or pasted text says of an amount: digits and a point, no more decimals than money has. `mark` stands before decimals in
 * the present language, and the other one groups, as in "1,000" beside a decimal point. Texts from elsewhere tell by themselves: of two
 * kinds of marks the last one stands before the decimals, and one that is repeated groups.
 */
export function typedAmount(text: string, mark: string): string {
  const plain = latinDigits(text).replace(/[^\d.,]/g, '');
  const marks = plain.replace(/\d/g, '');
  const decimalMark = marks.includes('.') && marks.includes(',') ? marks.slice(-1) : mark;
  const groupMark = decimalMark === ',' ? '.' : ',';
  const isRepeated = /^\d{1,3}([.,])\d{3}(\1\d{3})+$/.test(plain);
  const isGrouped = plain.includes(decimalMark) || new RegExp(`^\\d{1,3}\\${groupMark}\\d{3}$`).test(plain);
  const ungrouped = isRepeated ? plain.replaceAll(marks.charAt(0), '') : isGrouped ? plain.replaceAll(groupMark, '') : plain;
  const [, whole = '', decimals] = /^(\d*)(?:\.(\d*))?/.exec(ungrouped.replace(/,/g, '.')) ?? [];
  const start = whole.replace(/^0+(?=\d)/, '').slice(0, 12);
  return decimals === undefined ? start : `${start || '0'}.${decimals.slice(0, 2)}`;
}
