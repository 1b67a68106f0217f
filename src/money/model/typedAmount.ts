import { ungroupedNumber } from '../../l10n/ungroupedNumber';

/** What a typed or pasted text says of an amount: no more decimals than money has. `mark` stands before them in the present language. */
export function typedAmount(text: string, mark: string): string {
  const [, whole = '', decimals] = /^(\d*)(?:\.(\d*))?/.exec(ungroupedNumber(text, mark)) ?? [];
  const start = whole.replace(/^0+(?=\d)/, '').slice(0, 12);
  return decimals === undefined ? start : `${start || '0'}.${decimals.slice(0, 2)}`;
}
