import { latinDigits } from './latinDigits';

/**
 * Normalizes a number to digits with a decimal point. `mark` is the decimal separator of the current language; the other
 * separator groups, as in "1,000". In pasted text with both, the last one is decimal, and one that is repeated groups.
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
