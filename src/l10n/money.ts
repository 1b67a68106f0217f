import { type Decimal, digitsOf, type Rounding, round } from '../core/decimal';
import { formatLocale } from './formatLocale';
import { directionOf, localeLanguageTag } from './locale';

export interface MoneyOptions {
  /** Stands between the sign and the amount: `−$3`. */
  readonly symbol?: string;
  readonly rounding?: Rounding;
  /** Without a sign. */
  readonly absolute?: boolean;
  readonly showPlus?: boolean;
  /** Whole amounts keep their decimals: for columns, and for amounts that move. */
  readonly hasCents?: boolean;
}

/** As wide as a plus, and read aloud; a hyphen is neither. */
const minus = '−';

/** An amount of money: two decimals, or none for a whole amount. */
export function formatMoney(
  amount: Decimal,
  { symbol = '', rounding = 'halfUp', absolute = false, showPlus = false, hasCents = false }: MoneyOptions = {},
): string {
  const rounded = round(amount, 2, rounding);
  // 12.999 reads 13.00: only an amount that was whole before loses its decimals.
  const digits = !hasCents && rounded.abs().eq(round(amount, 0, 'down').abs()) ? 0 : 2;
  const sign = rounded.eq(0) || (rounded.gt(0) && !showPlus) || absolute ? '' : rounded.gt(0) ? '+' : minus;
  return leftToRight(`${sign}${symbol}${grouped(rounded, digits)}`);
}

/** A price with an instrument's digits. */
export function formatPrice(price: Decimal, digits = 2): string {
  const rounded = round(price, digits);
  return leftToRight(`${rounded.lt(0) ? minus : ''}${grouped(rounded, digits)}`);
}

/** Lots, steps and bounds: with the decimals that they have. */
export function formatNumber(value: Decimal, { showPlus = false } = {}): string {
  const sign = value.lt(0) ? minus : value.gt(0) && showPlus ? '+' : '';
  return leftToRight(`${sign}${grouped(value, digitsOf(value))}`);
}

/** What stands before the decimals in the present language. */
export const decimalMark = (): string => numberFormat(1).format(0.5).charAt(1);

/** In a right-to-left text a leading sign would jump behind the number. */
const leftToRight = (text: string): string => (directionOf(formatLocale()) === 'rtl' && !/^\d/.test(text) ? `\u200e${text}` : text);

const formats = new Map<string, Intl.NumberFormat>();

function numberFormat(digits: number): Intl.NumberFormat {
  const tag = localeLanguageTag(formatLocale());
  const key = `${tag} ${digits}`;
  let format = formats.get(key);
  if (!format) {
    // Latin digits, so that prices look the same in every language.
    format = new Intl.NumberFormat(tag, { numberingSystem: 'latn', minimumFractionDigits: digits, maximumFractionDigits: digits });
    formats.set(key, format);
  }
  return format;
}

/** Written from the text of the exact decimal: a number would make it a binary fraction. */
const grouped = (value: Decimal, digits: number): string =>
  numberFormat(digits).format(value.abs().toFixed(digits) as Intl.StringNumericLiteral);
