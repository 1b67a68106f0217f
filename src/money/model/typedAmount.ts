import { latinDigits } from '../../l10n/latinDigits';

/**
 * What a typed or pasted text says of an amount: digits and a point, no more decimals than money has. `mark` stands before decimals in
 * the present language: the other one only groups, as in "1,000.50" and "1,000" beside a decimal point.
 */
export function typedAmount(text: string, mark: string): string {
  const other = mark === ',' ? '.' : ',';
  const plain = latinDigits(text).replace(/[^\d.,]/g, '');
  const isGrouped = plain.includes(mark) || new RegExp(`^\\d{1,3}(\\${other}\\d{3})+$`).test(plain);
  const pointed = (isGrouped ? plain.replaceAll(other, '') : plain).replace(/,/g, '.');
  const [, whole = '', decimals] = /^(\d*)(?:\.(\d*))?/.exec(pointed) ?? [];
  const start = whole.replace(/^0+(?=\d)/, '').slice(0, 12);
  return decimals === undefined ? start : `${start || '0'}.${decimals.slice(0, 2)}`;
}
