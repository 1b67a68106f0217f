import { formatDate, formatRelativeTime } from '../../l10n/dates';

const threeDays = 3 * 86_400_000;

/** "5 minutes ago" for what is new, the day for the rest. */
export const notificationDate = (date: Date, now: Date): string =>
  now.getTime() - date.getTime() > threeDays ? formatDate(date, 'date') : formatRelativeTime(date, now);
