import { ungroupedNumber } from '../../l10n/ungroupedNumber';

/** Reads a typed or pasted amount, with at most two decimals. `mark` is the decimal separator of the current language. */
export function typedAmount(text: string, mark: string): string {
  const [, whole = '', decimals] = /^(\d*)(?:\.(\d*))?/.exec(ungroupedNumber(text, mark)) ?? [];
  const start = whole.replace(/^0+(?=\d)/, '').slice(0, 12);
  return decimals === undefined ? start : `${start || '0'}.${decimals.slice(0, 2)}`;
}
