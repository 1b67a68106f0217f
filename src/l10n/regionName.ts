import { formatLocale } from './formatLocale';
import { localeLanguageTag } from './locale';

let last: { readonly tag: string; readonly names: Intl.DisplayNames } | undefined;

/** Name of a country in the user's language; undefined if the browser does not know it. */
export function regionName(code: string): string | undefined {
  // `DisplayNames` throws on anything but two letters.
  if (!/^[A-Z]{2}$/.test(code)) return undefined;
  const tag = localeLanguageTag(formatLocale());
  if (last?.tag !== tag) last = { tag, names: new Intl.DisplayNames([tag], { type: 'region', fallback: 'none' }) };
  return last.names.of(code);
}
