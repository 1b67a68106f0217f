import { Big } from 'big.js';
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { marginOf as bookedMargin, profitOf as bookedProfit } from '../../../sandbox/market/figures';
import { instruments } from '../../../sandbox/market/instruments';
import { usdRate } from '../../../sandbox/market/rates';
import { decimal, parseDecimal } from '../../core/decimal';
import { closeVolumeError, type LevelFrame, levelError, pendingPriceError, quantityError } from '../orders/fieldErrors';
import {
  leverageOf,
  marginOf,
  type OrderTerms,
  pendingType,
  priceAt,
  profitOf,
  rateOf,
  referencePrice,
  stepped,
  termsOf,
  typedNumber,
} from './orderRules';

const prices = { bid: decimal('1.08410'), ask: decimal('1.08422') };
const terms: OrderTerms = {
  symbol: 'EURUSD',
  digits: 5,
  tick: decimal('0.00001'),
  distance: decimal('0.00024'),
  contract: decimal(100000),
  lotMin: decimal('0.01'),
  lotMax: decimal(50),
  lotStep: decimal('0.01'),
};
const dollars = { times: decimal(1), by: decimal(1) };

const frame = (change: Partial<LevelFrame> = {}): LevelFrame => {
  const side = change.side ?? 'buy';
  const price = side === 'buy' ? prices.ask : prices.bid;
  return { side, type: side, price, prices, volume: decimal('0.1'), terms, rate: dollars, ...change };
};

describe('typed numbers', () => {
  it.each([
    ['0012.5', 5, '12.5'],
    ['.5', 2, '0.5'],
    [',', 2, '0,'],
    ['1.234567', 3, '1.234'],
    ['1234.5', 0, '1234'],
    ['1234.', 0, '1234'],
    ['0', 2, '0'],
    ['1.2.3', 5, '1.2'],
    ['-3a', 2, ''],
  ])('keeps of %j with %i digits %j', (text, digits, kept) => expect(typedNumber(text, digits)).toBe(kept));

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
  };
  it('takes a hundredth of a lot where no step is given, and needs the volume bounds', () => {
    expect(termsOf({ ...given, lotMin: decimal(1), lotStep: undefined })).toMatchObject({
      lotStep: decimal('0.01'),
      distance: decimal('0.1'),
    });
    expect(termsOf({ ...given, lotMin: undefined, lotStep: undefined })).toBeUndefined();
  });
});

describe('errors of the fields', () => {
  const shown = (error: { l10NKey: string; args?: readonly string[] } | undefined) =>
    error && [error.l10NKey, ...(error.args ?? [])].join(' ');
  const quarters = { ...terms, lotStep: decimal('0.25'), lotMin: decimal('0.25') };

  it.each([
    ['', terms, 'trading_order_quantity_required_error'],
    ['.', terms, 'trading_order_quantity_required_error'],
    ['0.00', terms, 'transaction_full_trading_quantities_min_error 0.01'],
    ['50,01', terms, 'transaction_full_trading_quantities_max_error 50'],
    ['0,01', terms, undefined],
    ['50', terms, undefined],
    ['0.30', quarters, 'TradeApi_EPlaceOrderResponseStatus_ErrorBadVolume'],
    ['0.75', quarters, undefined],
  ])('quantity %j', (text, of, error) => expect(shown(quantityError(text, of))).toBe(error));

  it.each([
    ['0,0', 'buy', 'trading_order_price_field_zero_error'],
    ['1.08398', 'buy', undefined],
    ['1.08399', 'buy', 'transaction_full_setting_trading_price_field_buy_max_error 1.08398'],
    ['1.08445', 'buy', 'transaction_full_setting_trading_price_field_buy_min_error 1.08446'],
    ['1.08434', 'sell', undefined],
    ['1.08433', 'sell', 'transaction_full_setting_trading_price_field_sell_min_error 1.08434'],
    ['1.08387', 'sell', 'transaction_full_setting_trading_price_field_sell_max_error 1.08386'],
  ] as const)('pending price %s of a %s', (text, side, error) => {
    const type = pendingType(side, parseDecimal(text) ?? decimal(0), prices);
    expect(shown(pendingPriceError(text, type, prices, terms))).toBe(error);
  });

  it.each([
    ['takeProfit', '', 'price', frame(), undefined],
    ['stopLoss', ',', 'price', frame(), 'transaction_full_setting_stop_loss_field_required_error'],
    ['takeProfit', '0', 'price', frame(), 'transaction_full_setting_take_profit_field_buy_zero_error'],
    ['takeProfit', '1.08446', 'price', frame(), undefined],
    ['takeProfit', '1.08445', 'price', frame(), 'transaction_full_setting_take_profit_field_buy_min_error 1.08446'],
    ['stopLoss', '1.084', 'price', frame(), 'transaction_full_setting_stop_loss_field_buy_max_error 1.08398'],
    ['takeProfit', '1.084', 'price', frame({ side: 'sell' }), 'transaction_full_setting_take_profit_field_sell_max_error 1.08386'],
    ['stopLoss', '1.084', 'price', frame({ side: 'sell' }), 'transaction_full_setting_stop_loss_field_sell_min_error 1.08434'],
    ['takeProfit', '2.39', 'usd', frame(), 'trading_order_profit_field_buy_min_error 2.4'],
    ['stopLoss', '2.4', 'usd', frame(), undefined],
    ['stopLoss', '10842.21', 'usd', frame(), 'trading_order_loss_field_buy_max_error 10,842.2'],
    ['takeProfit', '10841.01', 'usd', frame({ side: 'sell' }), 'trading_order_profit_field_sell_max_error 10,841'],
    ['stopLoss', '1', 'usd', frame({ volume: decimal(0) }), 'trading_order_loss_field_buy_max_error 0'],
  ] as const)('%s %j as %s', (level, text, mode, of, error) => expect(shown(levelError(level, text, mode, of))).toBe(error));

  it('measures stops of a pending order no nearer than the order itself may wait', () => {
    const near = referencePrice('buyLimit', decimal('1.08420'), prices, terms);
    expect(near.toString()).toBe('1.08398');
    expect(referencePrice('buyStop', decimal('1.09'), prices, terms).toString()).toBe('1.09');
  });

  it.each([
    ['.', 'transaction_full_trading_price_field_required_error'],
    ['0.001', 'validation_error_greater_than_or_equal_restriction 0.01'],
    ['0.06', 'portfolio_close_trade_quantities_field_less_then_value_error 0.05'],
    ['0.05', undefined],
    ['0.02', undefined],
  ])('closing %s of 0.05 lots', (text, error) => expect(shown(closeVolumeError(text, decimal('0.05'), terms))).toBe(error));

  it('does not leave less open than could be opened', () => {
    expect(closeVolumeError('0.5', decimal('0.75'), { lotMin: decimal('0.5'), lotStep: decimal('0.25') })?.l10NKey).toMatch(/BadVolume/);
  });
});

describe('money', () => {
  const bids: Readonly<Record<string, string>> = {
    USDJPY: '150.520',
    GBPUSD: '1.27001',
    USDCHF: '0.88013',
    USDCAD: '1.36021',
    AUDUSD: '0.66018',
    NZDUSD: '0.61',
  };
  const bidOf = (name: string) => (bids[name] === undefined ? undefined : decimal(bids[name]));
  const traded = instruments.filter(({ currency }) => currency === 'USD' || rateOf(`EUR${currency}`, 'USD', bidOf));

  it('has no rate for a currency without a price', () => expect(rateOf('USDSGD', 'USD', bidOf)).toBeUndefined());

  it('agrees with the books of the broker to the cent', () => {
    const trade = fc.record({
      instrument: fc.constantFrom(...traded),
      isBuy: fc.boolean(),
      open: fc.integer({ min: -5000, max: 5000 }),
      close: fc.integer({ min: -5000, max: 5000 }),
      steps: fc.integer({ min: 1, max: 5000 }),
      leverage: fc.constantFrom(1, 33, 100, 200, 500),
    });
    fc.assert(
      fc.property(trade, ({ instrument, isBuy, steps, leverage, ...ticks }) => {
        const near = (away: number) => new Big(instrument.base).plus(instrument.tick.times(away)).abs();
        const [open, close] = [near(ticks.open), near(ticks.close)];
        const lots = instrument.lots.step.times(steps);
        const rate = rateOf(instrument.name, 'USD', bidOf);
        if (!rate) throw new Error(`no rate for ${instrument.name}`);
        const booked = usdRate(instrument.currency, (name) => new Big(bids[name] ?? Number.NaN));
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

  it('finds the price of an amount and back', () => {
    const price = priceAt('sell', prices.bid, decimal('-23.4'), decimal('0.1'), terms, dollars);
    expect(price?.toString()).toBe('1.08644');
    // Zero would reach the broker as no stop loss at all.
    expect(priceAt('buy', prices.ask, decimal('-10842.2'), decimal('0.1'), terms, dollars)?.toString()).toBe('0.00001');
    expect(priceAt('buy', prices.ask, decimal(10), decimal(0), terms, dollars)).toBeUndefined();
  });
});
