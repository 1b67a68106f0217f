import { describe, expect, it } from 'vitest';
import { decimal, parseDecimal } from '../../core/decimal';
import { prices, terms } from '../../testing/testTerms';
import { pendingType, referencePrice } from '../model/orderRules';
import { closeVolumeError, type LevelFrame, levelError, pendingPriceError, quantityError } from './fieldErrors';

const dollars = { times: decimal(1), by: decimal(1), digits: 2 };

const frame = (change: Partial<LevelFrame> = {}): LevelFrame => {
  const side = change.side ?? 'buy';
  const price = side === 'buy' ? prices.ask : prices.bid;
  return { side, type: side, price, openPrice: price, prices, spread: decimal(0), volume: decimal('0.1'), terms, rate: dollars, ...change };
};

describe('errors of the fields', () => {
  const shown = (error: { l10NKey: string; args?: readonly string[] } | undefined) =>
    error && [error.l10NKey, ...(error.args ?? [])].join(' ');
  const wide = { ...terms, tick: decimal('0.0005') };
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
    ['stopLoss', ',', 'price', frame(), 'transaction_full_setting_stop_loss_field_required_error'],
    ['takeProfit', '0', 'price', frame(), 'transaction_full_setting_take_profit_field_buy_zero_error'],
    ['takeProfit', '1.08446', 'price', frame(), undefined],
    ['takeProfit', '1.08445', 'price', frame(), 'transaction_full_setting_take_profit_field_buy_min_error 1.08446'],
    ['stopLoss', '1.084', 'price', frame(), 'transaction_full_setting_stop_loss_field_buy_max_error 1.08398'],
    ['takeProfit', '1.084', 'price', frame({ side: 'sell' }), 'transaction_full_setting_take_profit_field_sell_max_error 1.08386'],
    ['stopLoss', '1.084', 'price', frame({ side: 'sell' }), 'transaction_full_setting_stop_loss_field_sell_min_error 1.08434'],
    ['takeProfit', '2.39', 'usd', frame(), 'trading_order_profit_field_buy_min_error 2.40'],
    ['stopLoss', '2.4', 'usd', frame(), undefined],
    ['stopLoss', '10842.21', 'usd', frame(), 'trading_order_loss_field_buy_max_error 10,842.20'],
    ['takeProfit', '10841.01', 'usd', frame({ side: 'sell' }), 'trading_order_profit_field_sell_max_error 10,841'],
    ['stopLoss', '1', 'usd', frame({ volume: decimal(0) }), 'trading_order_loss_field_buy_max_error 0'],
    ['stopLoss', '1.0832', 'price', frame({ terms: wide }), 'order_price_step_error 0.0005 1.08300'],
    ['stopLoss', '1.0835', 'price', frame({ terms: wide }), undefined],
    // Prices keep trailing zeros.
    ['takeProfit', '1', 'price', frame({ price: decimal('1.08426') }), 'transaction_full_setting_take_profit_field_buy_min_error 1.08450'],
  ] as const)('%s %j as %s', (level, text, mode, of, error) => expect(shown(levelError(level, text, mode, of))).toBe(error));

  it('allows stops of a pending order at the minimum distance of the order itself', () => {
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

  it('leaves no open remainder below the minimum volume', () => {
    expect(closeVolumeError('0.5', decimal('0.75'), { lotMin: decimal('0.5'), lotStep: decimal('0.25') })?.l10NKey).toMatch(/BadVolume/);
  });

  it('waits for the digits after a group separator', () =>
    expect(levelError('takeProfit', '1.0', 'usd', frame())?.isUnfinished).toBe(true));

  it.each([
    ['stopLoss', '1', 'buy', 'is right'],
    ['stopLoss', '9', 'buy', 'stays wrong'],
    ['stopLoss', '1.1', 'buy', 'stays wrong'],
    ['takeProfit', '', 'buy', 'may become right'],
    ['takeProfit', '0', 'buy', 'may become right'],
    ['takeProfit', '1', 'buy', 'may become right'],
    ['takeProfit', '1.08', 'buy', 'may become right'],
    ['takeProfit', '1.07', 'buy', 'stays wrong'],
    ['takeProfit', '1.08420', 'buy', 'stays wrong'],
  ] as const)('a %s of %j, while it is typed for a %s, %s', (level, text, side, outlook) => {
    const error = levelError(level, text, 'price', frame({ side }));
    expect(error ? (error.isUnfinished ? 'may become right' : 'stays wrong') : 'is right').toBe(outlook);
  });
});
