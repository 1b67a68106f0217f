import { latinDigits } from './latinDigits';

/**
 * What a text says of a number: digits, and a point before its decimals. `mark` stands before decimals in the present language, and
 * the other one groups, as in "1,000" beside a decimal point. Texts from elsewhere tell by themselves: of two kinds of marks the last
 * one stands before the decimals, and one that is repeated groups.
 */
export function ungroupedNumber(text: string, mark: string): string {
  const plain = latinDigits(text).replace(/[^\d.,]/g, '');
  const marks = plain.replace(/\d/g, '');
  const decimalMark = marks.includes('.') && marks.includes(',') ? marks.slice(-1) : mark;
  const groupMark = decimalMark === ',' ? '.' : ',';
  const isRepeated = /^\d{1,3}([.,])\d{3}(\1\d{3})+$/.test(plain);
  const isGrouped = plain.includes(decimalMark) || new RegExp(`^[1-9]\\d{0,2}\\${groupMark}\\d{3}$`).test(plain);
  const ungrouped = isRepeated ? plain.replaceAll(marks.charAt(0), '') : isGrouped ? plain.replaceAll(groupMark, '') : plain;
  return ungrouped.replace(/,/g, '.');
}
