import Big, { type RoundingMode } from 'big.js';
import type { Market } from './market';
import { currencyDigits } from './rates';

const fixedRates = new Map(Object.entries({ MYR: '4.40', THB: '35.0', VND: '25000', IDR: '16000', KRW: '1350', BRL: '5.00', TRY: '34.0' }));
const quoted = ['EUR', 'GBP', 'AUD', 'NZD', 'JPY', 'CHF', 'CAD', 'SGD', 'MXN', 'ZAR', 'KWD'];

/** Undefined for an unknown currency. */
export function unitsPerUsd(market: Market, currency: string): Big | undefined {
  const fixed = fixedRates.get(currency);
  if (fixed) return new Big(fixed);
  if (currency === 'USD') return new Big(1);
  if (!quoted.includes(currency)) return undefined;
  const { times, by } = market.rate(currency, 'USD');
  return by.div(times);
}

/** What an amount is worth in another currency. Rounded down by default, so that no payout exceeds the debit. */
export function exchange(market: Market, amount: Big, from: string, to: string, rounding: RoundingMode = Big.roundDown): Big {
  if (from === to) return amount.round(currencyDigits(to), rounding);
  const [perFrom, perTo] = [unitsPerUsd(market, from), unitsPerUsd(market, to)];
  if (!perFrom || !perTo) throw new RangeError(`no rate from ${from} to ${to}`);
  return amount.times(perTo).div(perFrom).round(currencyDigits(to), rounding);
}
