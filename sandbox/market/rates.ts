import { Big } from 'big.js';

/** An exchange rate as a fraction, so that nothing is rounded early. */
export interface Rate {
  readonly times: Big;
  readonly by: Big;
  /** The currency that it converts to. */
  readonly to: string;
}

const one = new Big(1);
export const inUsd: Rate = { times: one, by: one, to: 'USD' };

const withoutDecimals = ['JPY', 'KRW', 'VND', 'IDR'];
const dinars = ['KWD', 'BHD', 'OMR', 'JOD', 'TND'];

/** Pegged currencies without a traded pair. */
const pegged: Readonly<Record<string, Big>> = { USDHKD: new Big('7.80'), USDKWD: new Big('0.3075') };

/** Number of decimals in which a currency is booked. */
export const currencyDigits = (currency: string): 0 | 2 | 3 => (withoutDecimals.includes(currency) ? 0 : dinars.includes(currency) ? 3 : 2);

/** An amount as it is sent: with at least two decimals. */
export const moneyText = (amount: Big, currency: string): string => amount.toFixed(Math.max(2, currencyDigits(currency)));

/** Uses the pair of both currencies, or the dollar if there is none. */
export function exchangeRate(from: string, to: string, bidOf: (pair: string) => Big | undefined): Rate {
  if (from === to) return { times: one, by: one, to };
  const direct = bidOf(`${from}${to}`) ?? pegged[`${from}${to}`];
  if (direct) return { times: direct, by: one, to };
  const inverse = bidOf(`${to}${from}`) ?? pegged[`${to}${from}`];
  if (inverse) return { times: one, by: inverse, to };
  if (from === 'USD' || to === 'USD') throw new RangeError(`no rate from ${from} to ${to}`);
  const [first, second] = [exchangeRate(from, 'USD', bidOf), exchangeRate('USD', to, bidOf)];
  return { times: first.times.times(second.times), by: first.by.times(second.by), to };
}
