import { twoDigits } from '../core/twoDigits';
import { formatLocale } from './formatLocale';
import { localeLanguageTag } from './locale';

/** Each date's pattern, and the one for Chinese. */
const patterns = {
  date: ['dd.MM.y', 'y.MM.dd'],
  dateTime: ['dd.MM.y HH:mm', 'y.MM.dd HH:mm'],
  longDate: ['dd MMMM y', 'y.MM.dd'],
  month: ['MMM', 'MMM'],
  monthYear: ['MMM, y', 'y, MMM'],
  cycleDate: ['d-M-y', 'y-M-d'],
  interestDate: ['d MMMM y', 'y MMMM d'],
  dayHeading: ['dd MMMM, y', 'y MMMM dd'],
  time: ['HH:mm', 'HH:mm'],
  timeAndDay: ['H:mm d MMM', 'MMM d H:mm'],
} as const;

export type DateStyle = keyof typeof patterns;

export function formatDate(date: Date, style: DateStyle): string {
  const [usual, chinese] = patterns[style];
  return (formatLocale().language === 'zh' ? chinese : usual).replace(/[a-z]+/gi, (field) => fields[field]?.(date) ?? field);
}

const fields: Readonly<Record<string, (date: Date) => string>> = {
  d: (date) => String(date.getDate()),
  dd: (date) => twoDigits(date.getDate()),
  M: (date) => String(date.getMonth() + 1),
  MM: (date) => twoDigits(date.getMonth() + 1),
  MMM: (date) => monthName(date, 'short'),
  MMMM: (date) => monthName(date, 'long'),
  y: (date) => String(date.getFullYear()),
  H: (date) => String(date.getHours()),
  HH: (date) => twoDigits(date.getHours()),
  mm: (date) => twoDigits(date.getMinutes()),
};

const monthFormats = new Map<string, Intl.DateTimeFormat>();

function monthName(date: Date, month: 'short' | 'long'): string {
  const tag = localeLanguageTag(formatLocale());
  const key = `${tag} ${month}`;
  const format = monthFormats.get(key) ?? new Intl.DateTimeFormat(tag, { month });
  monthFormats.set(key, format);
  return format.format(date);
}

const units = [
  ['day', 86_400],
  ['hour', 3_600],
  ['minute', 60],
] as const;

const relativeFormats = new Map<string, Intl.RelativeTimeFormat>();

/** "5 minutes ago", "yesterday". */
export function formatRelativeTime(date: Date, now = new Date()): string {
  const tag = localeLanguageTag(formatLocale());
  const format = relativeFormats.get(tag) ?? new Intl.RelativeTimeFormat(tag, { numeric: 'auto' });
  relativeFormats.set(tag, format);
  const seconds = (date.getTime() - now.getTime()) / 1000;
  const [unit, length] = units.find(([, length]) => Math.abs(seconds) >= length) ?? ['second', 1];
  return format.format(Math.trunc(seconds / length), unit);
}
