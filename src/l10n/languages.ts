import type { AppLocale } from './locale';
import type { MessageKey, Translate } from './texts';

interface Language {
  /** For users who read no other language. */
  readonly ownName: string;
  readonly name: MessageKey;
  /** Country whose flag represents the language. */
  readonly flag: string;
}

const languages = {
  en: { ownName: 'English', name: 'language_english', flag: 'US' },
  ms: { ownName: 'Bahasa Melayu', name: 'language_malay', flag: 'MY' },
  th: { ownName: 'ภาษาไทย', name: 'language_thai', flag: 'TH' },
  vi: { ownName: 'Tiếng Việt', name: 'language_viet', flag: 'VN' },
  id: { ownName: 'Bahasa Indonesia', name: 'language_indonesian', flag: 'ID' },
  es: { ownName: 'Español (Mexicano)', name: 'language_spanish_mexico', flag: 'MX' },
  pt: { ownName: 'Português (Brasileiro)', name: 'language_portuguese_brazilia', flag: 'BR' },
  ko: { ownName: '한국어', name: 'language_korean', flag: 'KR' },
  tr: { ownName: 'Türkçe', name: 'language_turkish', flag: 'TR' },
  ar: { ownName: 'العربية', name: 'language_arabic', flag: 'AE' },
  zhHans: { ownName: '简体中文', name: 'language_chinese_simplified', flag: 'CN' },
  zhHant: { ownName: '繁體中文', name: 'language_chinese_traditional', flag: 'HK' },
} as const satisfies Readonly<Record<string, Language>>;

const byCode: ReadonlyMap<string, Language> = new Map(Object.entries(languages));

const languageOf = ({ language, script = '' }: AppLocale): Language => byCode.get(language + script) ?? languages.en;

export const languageName = (locale: AppLocale, t: Translate): string => t(languageOf(locale).name);

export const ownLanguageName = (locale: AppLocale): string => languageOf(locale).ownName;

export const languageFlag = (locale: AppLocale): string => languageOf(locale).flag;
