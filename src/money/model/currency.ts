import { optionalCurrencyCode } from '../../core/wire/readCurrencyCode';

export interface PaymentCurrency {
  readonly code: string;
  readonly symbol?: string;
}

const known: readonly PaymentCurrency[] = [
  { code: 'USD', symbol: '$' },
  { code: 'HKD', symbol: '元' },
  { code: 'CNY', symbol: '¥' },
];

export const currencyOf = (code: string): PaymentCurrency => known.find((each) => each.code === code) ?? { code };

export function readCurrency(value: unknown): PaymentCurrency | undefined {
  const code = optionalCurrencyCode(value);
  return code ? currencyOf(code) : undefined;
}

/** Text before an amount. */
export const currencyDisplay = ({ symbol, code }: PaymentCurrency): string => symbol ?? code;
