import type { AppLocale } from './locale';

let current: AppLocale = { language: 'en' };

/** Default locale for amounts and dates. */
export const formatLocale = (): AppLocale => current;

export function setFormatLocale(locale: AppLocale): void {
  current = locale;
}
