import { type AppLocale, directionOf } from './locale';

const rightToLeft = /[\u0590-\u08ff]/;
const endsInSign = /[a-z].*[.,:;?!…)">]\s*$/is;

/** Among right-to-left texts a left-to-right one would have the sign at its end jump to its front. */
export const isolated = (text: string, locale: AppLocale): string =>
  directionOf(locale) === 'rtl' && endsInSign.test(text) && !rightToLeft.test(text) ? `\u2066${text}\u2069` : text;
