import { ungroupedNumber } from '../../l10n/ungroupedNumber';

/** Prices are copied from everywhere: a lone point stands before decimals in every language, whatever `mark` does so in the present one. */
export const pastedNumber = (text: string, mark: string): string => ungroupedNumber(text, /^[^.,]*\.[^.,]*$/.test(text) ? '.' : mark);
