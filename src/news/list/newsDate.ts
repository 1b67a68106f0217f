import { type DateStyle, formatDate, formatRelativeTime } from '../../l10n/dates';

const day = 86_400_000;

/** "2 hours ago" for the news of a day, the date for older ones. */
export function newsDate(date: Date, now: Date, style: DateStyle): string {
  const age = now.getTime() - date.getTime();
  // A clock that goes slow must not announce news of the future.
  return age > day ? formatDate(date, style) : formatRelativeTime(age < 0 ? now : date, now);
}
