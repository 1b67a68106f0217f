import { ungroupedNumber } from '../../l10n/ungroupedNumber';

/** Pasted prices use various formats: a single point is always decimal, whatever the language's separator `mark` is. */
export const pastedNumber = (text: string, mark: string): string => ungroupedNumber(text, /^[^.,]*\.[^.,]*$/.test(text) ? '.' : mark);
