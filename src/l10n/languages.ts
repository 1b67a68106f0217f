import { type AppLocale, localeLanguageTag } from './locale';
import type { MessageKey, Translate } from './texts';

interface Language {
  readonly name: MessageKey;
  /** Country whose flag represents the language. */
  readonly flag: string;
}

const languages = {
  en: { name: 'language_english', flag: 'US' },
  ms: { name: 'language_malay', flag: 'MY' },
  th: { name: 'language_thai', flag: 'TH' },
  vi: { name: 'language_viet', flag: 'VN' },
  id: { name: 'language_indonesian', flag: 'ID' },
  es: { name: 'language_spanish_mexico', flag: 'MX' },
  pt: { name: 'language_portuguese_brazilia', flag: 'BR' },
  ko: { name: 'language_korean', flag: 'KR' },
  tr: { name: 'language_turkish', flag: 'TR' },
  ar: { name: 'language_arabic', flag: 'AE' },
  zhHans: { name: 'language_chinese_simplified', flag: 'CN' },
  zhHant: { name: 'language_chinese_traditional', flag: 'HK' },
} as const satisfies Readonly<Record<string, Language>>;

const byCode: ReadonlyMap<string, Language> = new Map(Object.entries(languages));

const languageOf = ({ language, script = '' }: AppLocale): Language => byCode.get(language + script) ?? languages.en;

export const languageName = (locale: AppLocale, t: Translate): string => t(languageOf(locale).name);

/** The language's own name, for users who read no other; undefined if it equals the translated one. */
export function ownLanguageName(locale: AppLocale, t: Translate): string | undefined {
  const name = new Intl.DisplayNames([localeLanguageTag(locale)], { type: 'language' }).of(locale.language);
  return name && !languageName(locale, t).toLowerCase().includes(name.toLowerCase()) ? name : undefined;
}

export const languageFlag = (locale: AppLocale): string => languageOf(locale).flag;
