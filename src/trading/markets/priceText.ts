import { decimal } from '../../core/decimal';
import { formatLocale } from '../../l10n/formatLocale';
import type { AppLocale } from '../../l10n/locale';
import { formatPrice } from '../../l10n/money';

/** Maximum number of digits in a list, without the zeros at the front. Further decimals are left out. */
const places = 6;

interface Marks {
  readonly group: string;
  readonly point: string;
  /** Some languages group only numbers with five or more digits. */
  readonly groupsFour: boolean;
}

let known: { readonly locale: AppLocale; readonly marks: Marks } | undefined;

function marksOf(locale: AppLocale): Marks {
  if (known?.locale !== locale) {
    const long = formatPrice(decimal('1234567.8'), 1);
    const groupsFour = formatPrice(decimal('1234'), 0).length > 4;
    known = { locale, marks: { group: long.slice(1, -9), point: long.slice(-2, -1), groupsFour } };
  }
  return known.marks;
}

/**
 * Splits a price for a narrow cell: the last digits are emphasized. Some brokers leave out zeros at the end. Fast, because it runs
 * thousands of times a second.
 */
export function priceText(price: string, digits: number): readonly [start: string, end: string] {
  const { group, point, groupsFour } = marksOf(formatLocale());
  const dot = price.indexOf('.');
  let whole = dot < 0 ? price : price.slice(0, dot);
  let decimals = (dot < 0 ? '' : price.slice(dot + 1)).padEnd(digits, '0');
  const zeros = whole === '0' ? decimals.search(/[^0]|$/) : 0;
  const room = Math.max(0, places + zeros - whole.length);
  if (decimals.length > room) {
    [whole = '', decimals = ''] = decimal(price).toFixed(room).split('.');
  }
  if (whole.length > 4 || (whole.length === 4 && groupsFour)) whole = whole.replace(/\B(?=(\d{3})+$)/g, group);
  const text = decimals ? `${whole}${point}${decimals}` : whole;
  const end = text.length - (decimals.length === 1 ? 3 : 2);
  return [text.slice(0, end), text.slice(end)];
}
