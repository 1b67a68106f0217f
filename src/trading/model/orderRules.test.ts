import { Big } from 'big.js';
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { marginOf as bookedMargin, profitOf as bookedProfit } from '../../../sandbox/market/figures';
import { instruments } from '../../../sandbox/market/instruments';
import { exchangeRate } from '../../../sandbox/market/rates';
import { decimal } from '../../core/decimal';
import { prices, terms } from '../../testing/testTerms';
import { leverageOf, marginOf, priceAt, profitOf, stepped, termsOf } from './orderRules';
import { conversionsTo, pairIn, rateOf } from './symbols/conversion';

const dollars = { times: decimal(1), by: decimal(1), digits: 2 };

describe('typed numbers', () => {
  it('steps in exact decimals and never below zero', () => {
    expect(stepped('0,7', decimal('0.1')).toString()).toBe('0.8');
    expect(stepped('0.05', decimal('-0.1')).toString()).toBe('0');
  });
});

describe('terms of an instrument', () => {
  const given = {
    name: 'X',
    digits: 2,
    tickSize: undefined,
    minimumStopDistance: decimal(10),
    contractSize: decimal(1),
    lotMax: decimal(5),
    conversion: undefined,
  };
  it('default to a step of 0.01 lots, and require volume limits', () => {
    expect(termsOf({ ...given, lotMin: decimal(1), lotStep: undefined })).toMatchObject({
      lotStep: decimal('0.01'),
      distance: decimal('0.1'),
    });
    expect(termsOf({ ...given, lotMin: undefined, lotStep: undefined })).toBeUndefined();
  });

  it('keep stops at least one tick from the market', () =>
    expect(termsOf({ ...given, lotMin: decimal(1), lotStep: undefined, minimumStopDistance: decimal(0) })?.distance).toEqual(
      decimal('0.01'),
    ));
});

describe('money', () => {
  const bids: Readonly<Record<string, string | undefined>> = {
    ...Object.fromEntries(instruments.map(({ name, base, digits }) => [name, base.toFixed(digits)])),
    USDSGD: undefined,
  };
  const bidOf = (name: string) => (bids[name] === undefined ? undefined : decimal(bids[name]));
  // A broker with a suffix of its own.
  const listed = instruments.map(({ name, currency }) => ({ name: `${name}.r`, currency, pair: pairIn(name) }));
  const rateTo = (account: string, currency: string) =>
    rateOf(conversionsTo(account, listed)(currency), (name) => bidOf(name.replace(/\.r$/, '')));
  const traded = instruments.filter(({ currency }) => rateTo('USD', currency));

  it('has no rate without a listed pair, or without its price', () => {
    expect(rateTo('USD', 'HKD')).toBeUndefined();
    expect(rateTo('USD', 'SGD')).toBeUndefined();
  });

  it('matches the records of the broker to the cent', () => {
    const trade = fc.record({
      instrument: fc.constantFrom(...traded),
      isBuy: fc.boolean(),
      open: fc.integer({ min: -5000, max: 5000 }),
      close: fc.integer({ min: -5000, max: 5000 }),
      steps: fc.integer({ min: 1, max: 5000 }),
      leverage: fc.constantFrom(1, 33, 100, 200, 500),
      currency: fc.constantFrom('USD', 'EUR', 'JPY'),
    });
    fc.assert(
      fc.property(trade, ({ instrument, isBuy, steps, leverage, currency, ...ticks }) => {
        const near = (away: number) => new Big(instrument.base).plus(instrument.tick.times(away)).abs();
        const [open, close] = [near(ticks.open), near(ticks.close)];
        const lots = instrument.lots.step.times(steps);
        const rate = rateTo(currency, instrument.currency);
        if (!rate) throw new Error(`no rate for ${instrument.name}`);
        const booked = exchangeRate(instrument.currency, currency, (name) => (bids[name] === undefined ? undefined : new Big(bids[name])));
        const type = isBuy ? 0 : 1;
        expect(profitOf(isBuy ? 'buy' : 'sell', open, close, lots, instrument.contract, rate).toFixed(2)).toBe(
          bookedProfit({ type, price: open, lots }, close, instrument, booked).toFixed(2),
        );
        const known = leverageOf(leverage, { maximumLeverage: decimal(instrument.leverage) }) ?? Number.NaN;
        expect(marginOf(open, lots, instrument.contract, rate, known).toFixed(2)).toBe(
          bookedMargin({ price: open, lots, rate: booked }, instrument, leverage).toFixed(2),
        );
      }),
      { seed: 7, numRuns: 2000 },
    );
  });

  it('converts an amount to a price and back', () => {
    const price = priceAt('sell', prices.bid, decimal('-23.4'), decimal('0.1'), terms, dollars);
    expect(price?.toString()).toBe('1.08644');
    // The broker would read zero as no stop loss.
    expect(priceAt('buy', prices.ask, decimal('-10842.2'), decimal('0.1'), terms, dollars)?.toString()).toBe('0.00001');
    expect(priceAt('buy', prices.ask, decimal(10), decimal(0), terms, dollars)).toBeUndefined();
    const future = { ...terms, digits: 2, tick: decimal('0.25'), contract: decimal(50) };
    expect(priceAt('buy', decimal(5220), decimal(-288.5), decimal(1), future, dollars)?.toString()).toBe('5214.25');
  });
});
