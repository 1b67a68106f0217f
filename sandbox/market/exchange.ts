import Big, { type RoundingMode } from 'big.js';
import type { Market } from './market';
import { currencyDigits } from './rates';

/** What an amount is worth in another currency. Rounded down by default, so that no payout exceeds the debit. */
export function exchange(market: Market, amount: Big, from: string, to: string, rounding: RoundingMode = Big.roundDown): Big {
  const { times, by } = market.rate(from, to);
  return amount.times(times).div(by).round(currencyDigits(to), rounding);
}
