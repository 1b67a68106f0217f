import { type DateStyle, formatDate, formatRelativeTime } from '../../l10n/dates';
import type { NewsPost } from '../model/newsPost';

const day = 86_400_000;

/** "2 hours ago" for the news of a day, the date for older ones. */
export function newsDate({ createTime }: NewsPost, now: Date, style: DateStyle): string | undefined {
  if (!createTime) return undefined;
  const age = now.getTime() - createTime.getTime();
  // A clock that goes slow must not announce news of the future.
  return age > day ? formatDate(createTime, style) : formatRelativeTime(age < 0 ? now : createTime, now);
}
