import { currencyDigits } from '../core/currencyDigits';
import { type Decimal, digitsOf, type Rounding, round } from '../core/decimal';
import { formatLocale } from './formatLocale';
import { directionOf, localeLanguageTag } from './locale';

export interface MoneyOptions {
  /** A currency's code or sign, between sign and amount: `−$3`. */
  readonly symbol?: string;
  /** Decimals; by default those of the symbol's currency. */
  readonly digits?: number;
  readonly rounding?: Rounding;
  readonly absolute?: boolean;
  readonly showPlus?: boolean;
  /** Whole amounts keep their decimals: for columns and changing amounts. */
  readonly hasCents?: boolean;
}

/** As wide as a plus, and announced by screen readers; a hyphen is neither. */
const minus = '−';

const marks = new Map<string, string>();

/** How a currency is written before its amounts: `€`, or `CHF` with a space if it has no sign. */
export function currencyMark(symbol: string): string {
  let mark = marks.get(symbol);
  if (mark === undefined) {
    const isCode = /^[A-Z]{3}$/.test(symbol);
    const format = isCode ? new Intl.NumberFormat('en', { style: 'currency', currency: symbol }) : undefined;
    mark = format?.formatToParts(0).find(({ type }) => type === 'currency')?.value ?? symbol;
    if (mark === symbol && isCode) mark += '\u202f';
    marks.set(symbol, mark);
  }
  return mark;
}

/** An amount with the decimals of its currency, or none if it is whole. */
export function formatMoney(
  amount: Decimal,
  {
    symbol = '',
    rounding = 'halfUp',
    absolute = false,
    showPlus = false,
    hasCents = false,
    digits: maxDigits = currencyDigits(symbol),
  }: MoneyOptions = {},
): string {
  const rounded = round(amount, maxDigits, rounding);
  // 12.999 becomes 13.00: only an amount that was whole before rounding loses its decimals.
  const digits = !hasCents && rounded.abs().eq(round(amount, 0, 'down').abs()) ? 0 : maxDigits;
  const sign = rounded.eq(0) || (rounded.gt(0) && !showPlus) || absolute ? '' : rounded.gt(0) ? '+' : minus;
  return leftToRight(`${sign}${currencyMark(symbol)}${grouped(rounded, digits)}`);
}

/** A price with the instrument's digits. */
export function formatPrice(price: Decimal, digits = 2, { showPlus = false } = {}): string {
  const rounded = round(price, digits);
  return leftToRight(`${signOf(rounded, showPlus)}${grouped(rounded, digits)}`);
}

/** Lots, steps and limits, with as many decimals as they have. */
export function formatNumber(value: Decimal, { showPlus = false } = {}): string {
  return leftToRight(`${signOf(value, showPlus)}${grouped(value, digitsOf(value))}`);
}

/** 9 → "9%", in Turkish "%9". Without `digits` it keeps the decimals it has. */
export function formatPercent(value: Decimal, digits?: number): string {
  const text = digits === undefined ? formatNumber(value) : formatPrice(value, digits);
  return formatLocale().language === 'tr' ? text.replace(/\d/, '%$&') : `${text}%`;
}

const signOf = (value: Decimal, showPlus: boolean): string => (value.lt(0) ? minus : value.gt(0) && showPlus ? '+' : '');

/** Decimal separator of the current language. */
export const decimalSeparator = (): string => numberFormat(1).format(0.5).charAt(1);

/** In right-to-left text a leading sign would move behind the number. */
const leftToRight = (text: string): string => (directionOf(formatLocale()) === 'rtl' && !/^\d/.test(text) ? `\u200e${text}` : text);

const formats = new Map<string, Intl.NumberFormat>();

function numberFormat(digits: number): Intl.NumberFormat {
  const tag = localeLanguageTag(formatLocale());
  const key = `${tag} ${digits}`;
  let format = formats.get(key);
  if (!format) {
    // Latin digits in every language, so that prices always look the same.
    format = new Intl.NumberFormat(tag, { numberingSystem: 'latn', minimumFractionDigits: digits, maximumFractionDigits: digits });
    formats.set(key, format);
  }
  return format;
}

/** Formats the decimal's text: a number would lose precision. */
const grouped = (value: Decimal, digits: number): string =>
  numberFormat(digits).format(value.abs().toFixed(digits) as Intl.StringNumericLiteral);
