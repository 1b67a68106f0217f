import { Big } from 'big.js';

/** An exchange rate to USD as a fraction, so that only the final result is rounded. */
export interface Rate {
  readonly times: Big;
  readonly by: Big;
}

const one = new Big(1);
export const inUsd: Rate = { times: one, by: one };
const quotedInUsd = ['EUR', 'GBP', 'AUD', 'NZD'];

export function usdRate(currency: string, bidOf: (name: string) => Big): Rate {
  if (currency === 'USD') return inUsd;
  return quotedInUsd.includes(currency) ? { times: bidOf(`${currency}USD`), by: one } : { times: one, by: bidOf(`USD${currency}`) };
}
