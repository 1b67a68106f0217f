import { formatDate, utcDay } from '../../../l10n/dates';
import { type ChartPeriod, minutesOf } from '../model/chartSettings';

export const isOfDays = (period: ChartPeriod): boolean => minutesOf(period) >= 1440;

/** When a candle begins. Those of a day or more have a date, the same everywhere; shorter ones the time of the device. */
export const candleTime = (timestamp: number, period: ChartPeriod): string =>
  isOfDays(period) ? formatDate(utcDay(new Date(timestamp)), 'candleDay') : formatDate(new Date(timestamp), 'candleTime');
