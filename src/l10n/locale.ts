/** A language as the app knows it: `pt` of `BR`, `zh` in `Hans`. */
export interface AppLocale {
  readonly language: string;
  readonly script?: string;
  readonly country?: string;
}

const english: AppLocale = { language: 'en' };

/** Every language that has a catalogue, in the order in which a first choice prefers them. */
export const supportedLocales: readonly [AppLocale, ...AppLocale[]] = [
  english,
  { language: 'ar', country: 'AE' },
  { language: 'es', country: 'MX' },
  { language: 'id', country: 'ID' },
  { language: 'ko', country: 'KR' },
  { language: 'ms' },
  { language: 'pt', country: 'BR' },
  { language: 'th' },
  { language: 'tr' },
  { language: 'vi' },
  { language: 'zh', script: 'Hans' },
  { language: 'zh', script: 'Hant' },
];

const codes = ({ language, script, country }: AppLocale): string[] => [language, script, country].filter((code) => code !== undefined);

/** As browsers and the broker write it: `pt-BR`, `zh-Hans`. */
export const localeLanguageTag = (locale: AppLocale): string => codes(locale).join('-');

/** As catalogues are named: `pt_BR`, `zh_Hans`. */
export const localeName = (locale: AppLocale): string => codes(locale).join('_');

export const directionOf = (locale: AppLocale): 'ltr' | 'rtl' => (locale.language === 'ar' ? 'rtl' : 'ltr');
