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

/** Units for one dollar of currencies without a traded pair. */
const fixedRates = {
  HKD: '7.80',
  KWD: '0.3075',
  MYR: '4.40',
  THB: '35.0',
  VND: '25000',
  IDR: '16000',
  KRW: '1350',
  BRL: '5.00',
  TRY: '34.0',
};
const fixed = new Map(Object.entries(fixedRates).map(([currency, units]) => [`USD${currency}`, new Big(units)]));

/** All with a rate. */
export const currencies = [...['USD', 'EUR', 'GBP', 'AUD', 'NZD', 'JPY', 'CHF', 'CAD', 'SGD', 'MXN', 'ZAR'], ...Object.keys(fixedRates)];

/** Number of decimals in which a currency is booked. */
export const currencyDigits = (currency: string): 0 | 2 | 3 => (withoutDecimals.includes(currency) ? 0 : dinars.includes(currency) ? 3 : 2);

/** An amount as it is sent: with at least two decimals. */
export const moneyText = (amount: Big, currency: string): string => amount.toFixed(Math.max(2, currencyDigits(currency)));

/** Uses the pair of both currencies, or the dollar if there is none. */
export function exchangeRate(from: string, to: string, bidOf: (pair: string) => Big | undefined): Rate {
  if (from === to) return { times: one, by: one, to };
  const direct = bidOf(`${from}${to}`) ?? fixed.get(`${from}${to}`);
  if (direct) return { times: direct, by: one, to };
  const inverse = bidOf(`${to}${from}`) ?? fixed.get(`${to}${from}`);
  if (inverse) return { times: one, by: inverse, to };
  if (from === 'USD' || to === 'USD') throw new RangeError(`no rate from ${from} to ${to}`);
  const [first, second] = [exchangeRate(from, 'USD', bidOf), exchangeRate('USD', to, bidOf)];
  return { times: first.times.times(second.times), by: first.by.times(second.by), to };
}
