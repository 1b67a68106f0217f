import { currencyDigits } from '../../../core/currencyDigits';
import { type Decimal, decimal } from '../../../core/decimal';

/** An exchange rate as a fraction, so that nothing is rounded before the end. */
export interface Rate {
  readonly times: Decimal;
  readonly by: Decimal;
  /** Decimals of the account's currency. */
  readonly digits: number;
}

/** The way from an instrument's currency to the account's, over pairs that the broker lists. */
export interface Conversion {
  readonly steps: readonly { readonly pair: string; readonly isInverse: boolean }[];
  readonly digits: number;
}

/** The two currencies of a pair. */
export type CurrencyPair = readonly [base: string, quoted: string];

/** The offshore yuan and the metals are missing in the list of the browser. */
const currencies = new Set([...Intl.supportedValuesOf('currency'), 'CNH', 'XAU', 'XAG', 'XPT', 'XPD']);

/** The currencies in a name such as `USDJPY` or `USDJPY.r`. */
export function pairIn(name: string): CurrencyPair | undefined {
  const [letters = ''] = /^[a-z]*/i.exec(name) ?? [];
  const [base, quoted] = [letters.slice(0, 3), letters.slice(3)];
  return currencies.has(base) && currencies.has(quoted) ? [base, quoted] : undefined;
}

const nameOf = ([base, quoted]: CurrencyPair): string => `${base}${quoted}`;

interface Priced {
  readonly name: string;
  readonly currency: string | undefined;
  readonly pair: CurrencyPair | undefined;
}

/** Returns a function that finds the way from a currency to the account's: by their own pair, else over the dollar. */
export function conversionsTo(
  accountCurrency: string,
  instruments: readonly Priced[],
): (from: string | undefined) => Conversion | undefined {
  const pairs = new Map<string, string>();
  for (const { name, currency, pair } of instruments) {
    if (pair && pair[1] === currency && !pairs.has(nameOf(pair))) pairs.set(nameOf(pair), name);
  }
  const digits = currencyDigits(accountCurrency);
  const between = (from: string, to: string): Conversion['steps'] | undefined => {
    if (from === to) return [];
    const [direct, inverse] = [pairs.get(nameOf([from, to])), pairs.get(nameOf([to, from]))];
    if (direct !== undefined) return [{ pair: direct, isInverse: false }];
    return inverse === undefined ? undefined : [{ pair: inverse, isInverse: true }];
  };
  return (from) => {
    if (from === undefined) return undefined;
    const direct = between(from, accountCurrency);
    if (direct) return { steps: direct, digits };
    const [first, second] = [between(from, 'USD'), between('USD', accountCurrency)];
    return first && second && { steps: [...first, ...second], digits };
  };
}

/** Instruments whose prices a conversion needs. */
export const pairsOf = (conversion: Conversion | undefined): readonly string[] => conversion?.steps.map(({ pair }) => pair) ?? [];

const one = decimal(1);

/** The current rate; undefined without a price for it. */
export function rateOf(conversion: Conversion | undefined, bidOf: (symbol: string) => Decimal | undefined): Rate | undefined {
  if (!conversion) return undefined;
  let [times, by] = [one, one];
  for (const { pair, isInverse } of conversion.steps) {
    const bid = bidOf(pair);
    if (!bid?.gt(0)) return undefined;
    if (isInverse) by = by.times(bid);
    else times = times.times(bid);
  }
  return { times, by, digits: conversion.digits };
}
