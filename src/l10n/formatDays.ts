import { formatLocale } from './formatLocale';
import { localeLanguageTag } from './locale';

let last: { readonly tag: string; readonly format: Intl.NumberFormat } | undefined;

/** 13 → "13 days". Keeps its format, because countdowns call it every second. */
export function formatDays(count: number): string {
  const tag = localeLanguageTag(formatLocale());
  if (last?.tag !== tag) {
    const options = { style: 'unit', unit: 'day', unitDisplay: 'long', numberingSystem: 'latn' } as const;
    last = { tag, format: new Intl.NumberFormat(tag, options) };
  }
  return last.format.format(count);
}
