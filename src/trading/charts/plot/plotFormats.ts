import type { Options } from 'klinecharts';
import { decimal } from '../../../core/decimal';
import { formatDate } from '../../../l10n/dates';
import { formatLocale } from '../../../l10n/formatLocale';
import { localeLanguageTag } from '../../../l10n/locale';
import { formatPrice } from '../../../l10n/money';
import type { ChartPeriod } from '../model/chartSettings';
import { candleTime, isOfDays } from './candleTime';

const known = new Map<string, string>();

/** Cached: the axis formats the same prices in every frame. */
function localPrice(value: string | number): string {
  const text = String(value);
  if (!/^-?\d+(\.\d+)?$/.test(text)) return text;
  const key = `${localeLanguageTag(formatLocale())} ${text}`;
  let price = known.get(key);
  if (price === undefined) {
    if (known.size > 2000) known.clear();
    price = formatPrice(decimal(text), text.split('.')[1]?.length ?? 0);
    known.set(key, price);
  }
  return price;
}

function shortNumber(value: string | number): string {
  const options = { notation: 'compact', numberingSystem: 'latn', maximumFractionDigits: 1 } as const;
  return new Intl.NumberFormat(localeLanguageTag(formatLocale()), options).format(Number(value));
}

/** Formats dates and numbers in the current language. */
export const plotFormats = (period: ChartPeriod): Options => ({
  formatter: {
    formatDate: ({ timestamp, template, type }) => {
      if (type !== 'xAxis' || isOfDays(period)) return candleTime(timestamp, period);
      return formatDate(new Date(timestamp), template === 'HH:mm' ? 'time' : 'timeAndDay');
    },
    formatBigNumber: shortNumber,
  },
  thousandsSeparator: { format: localPrice },
  decimalFold: { format: String },
});
