import { type AppLocale, directionOf } from './locale';

const rightToLeft = /[\u0590-\u08ff]/;
const endsInSign = /[a-z].*[.,:;?!…)">]\s*$/is;

/** In right-to-left text, punctuation at the end of a left-to-right text would move to its front. */
export const isolated = (text: string, locale: AppLocale): string =>
  directionOf(locale) === 'rtl' && endsInSign.test(text) && !rightToLeft.test(text) ? `\u2066${text}\u2069` : text;
