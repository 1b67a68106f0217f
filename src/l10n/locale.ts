/** For example `pt` with `BR`, or `zh` with `Hans`. */
export interface AppLocale {
  readonly language: string;
  readonly script?: string;
  readonly country?: string;
}

/** All languages that have a catalogue. */
export const supportedLocales: readonly [AppLocale, ...AppLocale[]] = [
  { language: 'en' },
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

/** As used by browsers and the broker: `pt-BR`, `zh-Hans`. */
export const localeLanguageTag = (locale: AppLocale): string => codes(locale).join('-');

/** As used for catalogues: `pt_BR`, `zh_Hans`. */
export const localeName = (locale: AppLocale): string => codes(locale).join('_');

export const isSameLocale = (a: AppLocale, b: AppLocale): boolean => localeName(a) === localeName(b);

/** Accepts every notation, outdated codes too: `in_ID` is `id-ID`. Undefined if invalid. */
export function parseLocaleTag(tag: string): AppLocale | undefined {
  try {
    const { language, script, region } = new Intl.Locale(tag.replaceAll('_', '-'));
    return { language, ...(script ? { script } : {}), ...(region ? { country: region } : {}) };
  } catch {
    return undefined;
  }
}

/** The supported locale of a stored setting. */
export function readStoredLocale(tag: string): AppLocale | undefined {
  const stored = parseLocaleTag(tag);
  return stored && supportedLocales.find((each) => isSameLocale(each, stored));
}

/** The broker requires a country. */
export const localeToJson = (locale: AppLocale): { readonly language: string; readonly country: string } => ({
  language: localeLanguageTag(locale),
  country: locale.country ?? locale.language,
});

const scriptOf = (locale: AppLocale): string | undefined => new Intl.Locale(localeLanguageTag(locale)).maximize().script;

/** The device's language if it is supported, else English. */
export function localeForDevice(tag: string): AppLocale {
  const device = parseLocaleTag(tag);
  const candidates = supportedLocales.filter(({ language }) => language === device?.language);
  // Taiwan and Hong Kong use Hant without naming it: `zh-TW`.
  return candidates.find((each) => device && scriptOf(each) === scriptOf(device)) ?? candidates[0] ?? supportedLocales[0];
}

/** Languages to choose from. Arabic, Korean and Turkish are offered only on devices that are set to them. */
export function selectableLocales(deviceTag: string): readonly AppLocale[] {
  const own = localeForDevice(deviceTag);
  return supportedLocales.filter((each) => each === own || !['ar', 'ko', 'tr'].includes(each.language));
}

export const directionOf = ({ language }: AppLocale): 'ltr' | 'rtl' => (language === 'ar' ? 'rtl' : 'ltr');
