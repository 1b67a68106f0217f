import { twoDigits } from '../core/twoDigits';
import { formatLocale } from './formatLocale';
import { localeLanguageTag } from './locale';

const dayOfMonth = "d 'de' MMMM 'de' y";

/** Patterns by format, with quoted words as in Unicode's patterns. Some languages begin with the year or have a comma of their own. */
const patterns = {
  date: { usual: 'dd.MM.y', zh: 'y.MM.dd', ko: 'y.MM.dd' },
  dateTime: { usual: 'dd.MM.y HH:mm', zh: 'y.MM.dd HH:mm', ko: 'y.MM.dd HH:mm' },
  candleDay: { usual: 'y-MM-dd' },
  candleTime: { usual: 'y-MM-dd HH:mm' },
  longDate: { usual: 'dd MMMM y', es: dayOfMonth, pt: dayOfMonth, vi: 'd MMMM, y', zh: 'y.MM.dd', ko: 'y.MM.dd' },
  month: { usual: 'LLL', zh: 'M月', ko: 'M월' },
  monthYear: { usual: 'LLL y', en: 'LLL, y', vi: 'LLL, y', ar: 'LLL، y', es: "LLL 'de' y", pt: "LLL 'de' y", zh: 'y年M月', ko: 'y년 M월' },
  cycleDate: { usual: 'd-M-y', zh: 'y-M-d', ko: 'y-M-d' },
  interestDate: { usual: 'd MMMM y', es: dayOfMonth, pt: dayOfMonth, vi: 'd MMMM, y', zh: 'y年M月d日', ko: 'y년 M월 d일' },
  dayHeading: {
    usual: 'dd MMMM y',
    en: 'dd MMMM, y',
    vi: 'dd MMMM, y',
    ar: 'dd MMMM، y',
    es: dayOfMonth,
    pt: dayOfMonth,
    zh: 'y年M月d日',
    ko: 'y년 M월 d일',
  },
  time: { usual: 'HH:mm', zh: 'HH:mm', ko: 'HH:mm' },
  timeAndDay: { usual: 'H:mm d MMM', zh: 'M月d日 H:mm', ko: 'M월 d일 H:mm' },
  timeDayAndYear: { usual: 'H:mm d MMM y', zh: 'y年M月d日 H:mm', ko: 'y년 M월 d일 H:mm' },
} as const;

export type DateStyle = keyof typeof patterns;

export function formatDate(date: Date, style: DateStyle): string {
  const { usual, ...others } = patterns[style];
  const own: Readonly<Record<string, string>> = others;
  return (own[formatLocale().language] ?? usual).replace(/'(\w+)'|[a-z]+/gi, (field, word) => word ?? fields[field]?.(date) ?? field);
}

/** A day in UTC, as the broker counts it, for `formatDate`. */
export const utcDay = (date: Date): Date => new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate());

const fields: Readonly<Record<string, (date: Date) => string>> = {
  d: (date) => String(date.getDate()),
  dd: (date) => twoDigits(date.getDate()),
  M: (date) => String(date.getMonth() + 1),
  MM: (date) => twoDigits(date.getMonth() + 1),
  MMM: (date) => monthName(date, 'short'),
  MMMM: (date) => monthName(date, 'long'),
  LLL: (date) => monthName(date, 'short', true),
  y: (date) => String(date.getFullYear()),
  H: (date) => String(date.getHours()),
  HH: (date) => twoDigits(date.getHours()),
  mm: (date) => twoDigits(date.getMinutes()),
};

const monthFormats = new Map<string, Intl.DateTimeFormat>();

/** Next to a day some languages write the month differently: "25 thg 12", but "Tháng 12". */
function monthName(date: Date, month: 'short' | 'long', isAlone = false): string {
  const tag = localeLanguageTag(formatLocale());
  const key = `${tag} ${month} ${isAlone}`;
  const format = monthFormats.get(key) ?? new Intl.DateTimeFormat(tag, isAlone ? { month } : { month, day: 'numeric' });
  monthFormats.set(key, format);
  return format.formatToParts(date).find(({ type }) => type === 'month')?.value ?? '';
}

const units = [
  ['day', 86_400],
  ['hour', 3_600],
  ['minute', 60],
] as const;

const dayOf = (date: Date): number => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000;

const relativeFormats = new Map<string, Intl.RelativeTimeFormat>();

/** "5 minutes ago" or "yesterday" up to this age in days, then the date. */
export function formatAge(date: Date, now: Date, days: number, style: DateStyle): string {
  // The device's clock may be slow: an event must not lie in the future.
  const seconds = Math.max(0, now.getTime() - date.getTime()) / 1000;
  if (seconds > days * 86_400) return formatDate(date, style);
  const tag = localeLanguageTag(formatLocale());
  const format = relativeFormats.get(tag) ?? new Intl.RelativeTimeFormat(tag, { numeric: 'auto' });
  relativeFormats.set(tag, format);
  // The screens learn the time once a minute: seconds would be wrong.
  const [unit, length] = units.find(([, length]) => seconds >= length) ?? ['second', 60];
  // Days are counted by date, not by hours: late the day before yesterday is not "yesterday".
  return format.format(-(unit === 'day' ? dayOf(now) - dayOf(date) : Math.trunc(seconds / length)), unit);
}
