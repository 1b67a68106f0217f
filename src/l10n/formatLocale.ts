import type { AppLocale } from './locale';

let current: AppLocale = { language: 'en' };

/** The locale in which amounts and dates are written when a caller names none. */
export const formatLocale = (): AppLocale => current;

/** Follows the language of the texts. */
export function setFormatLocale(locale: AppLocale): void {
  current = locale;
}
