import { describe, expect, it } from 'vitest';
import { marketAt, monday, newAccount, purchase } from './marketFixture';

// EURUSD is 1.08044 / 1.08057, and levels must keep a distance of 12 ticks.
const pending = (OrderType: string, Price: number, more: object = {}) => ({ ...purchase, OrderType, Price, ...more });

describe('placing an order', () => {
  it.each([
    ['a missing key', { ...purchase, Comment: undefined }, 'ErrorInvalidData'],
    ['a text as volume', { ...purchase, Volume: '0.1' }, 'ErrorInvalidData'],
    ['an unknown type', { ...purchase, OrderType: 'constructor' }, 'ErrorInvalidData'],
    ['pending without price', pending('BUY_LIMIT', 0), 'ErrorInvalidData'],
    ['an unknown instrument, also with a bad volume', { ...purchase, Symbol: 'NOPE', Volume: 0.015 }, 'ErrorConSymbolNotFound'],
    ['a closed market, also with a bad volume', { ...purchase, Symbol: 'AAPL', Volume: 0.5 }, 'ErrorTradeSessionIsNotActive'],
    ['too little', { ...purchase, Volume: 0.001 }, 'ErrorBadVolume'],
    ['too much, also without the money', { ...purchase, Volume: 50.01 }, 'ErrorBadVolume'],
    ['a volume off the step, also with a bad stop', { ...purchase, Volume: 0.015, StopLoss: 2 }, 'ErrorBadVolume'],
    ['buy limit at the ask', pending('BUY_LIMIT', 1.08057), 'ErrorBadStops'],
    ['buy stop below the ask', pending('BUY_STOP', 1.08), 'ErrorBadStops'],
    ['sell limit below the bid', pending('SELL_LIMIT', 1.08), 'ErrorBadStops'],
    ['sell stop above the bid', pending('SELL_STOP', 1.081), 'ErrorBadStops'],
    ['a purchase with the stop loss above', { ...purchase, StopLoss: 1.081 }, 'ErrorBadStops'],
    ['a purchase with the take profit below', { ...purchase, TakeProfit: 1.08 }, 'ErrorBadStops'],
    ['a sale with the stop loss below', { ...purchase, OrderType: 'SELL', StopLoss: 1.08 }, 'ErrorBadStops'],
    ['buy limit too near', pending('BUY_LIMIT', 1.08046), 'ErrorTradeCheckStopsFail'],
    ['buy limit just far enough', pending('BUY_LIMIT', 1.08045), 'done'],
    ['a stop loss too near to the pending price', pending('BUY_LIMIT', 1.07, { StopLoss: 1.06989 }), 'ErrorTradeCheckStopsFail'],
    ['a stop loss just far enough', { ...purchase, StopLoss: 1.08045 }, 'done'],
    ['more than the free margin', { ...purchase, Volume: 4.63 }, 'ErrorNoMoney'],
    ['all of the free margin', { ...purchase, Volume: 4.62 }, 'done'],
    ['a pending order beyond the free margin', pending('BUY_LIMIT', 1.07, { Volume: 50 }), 'done'],
  ])('%s', (_, order, expected) => {
    const { market } = marketAt(monday);
    const outcome = market.orders.calls.PlaceOrder(newAccount(market), order);
    expect(typeof outcome === 'number' ? 'done' : outcome).toBe(expected);
  });

  it('checks whether the market is open before the volume', () => {
    const { market, faults } = marketAt(monday);
    const account = newAccount(market);
    const place = () => market.orders.calls.PlaceOrder(account, { ...purchase, Volume: 1000 });
    faults.add({ kind: 'quotes-stop', name: 'EURUSD' });
    expect(place()).toBe('ErrorSymbolPriceNotExist');
    market.sessions.force(market.instrument('EURUSD'), { holiday: true });
    expect(place()).toBe('ErrorHoliday');
    market.sessions.force(market.instrument('EURUSD'), { tradeMode: 1 });
    expect(place()).toBe('ErrorSymbolTradeCloseOnly');
    market.sessions.force(market.instrument('EURUSD'), { tradeMode: 0 });
    expect(place()).toBe('ErrorSymbolTradeDisabled');
  });

  it('fails above 200 trades and orders', () => {
    const { market } = marketAt(monday);
    const account = newAccount(market, '100000');
    const place = () => market.orders.calls.PlaceOrder(account, { ...purchase, Volume: 0.01 });
    for (let i = 0; i < 200; i++) expect(place()).toBeTypeOf('number');
    expect(place()).toBe('ErrorLimitPositions');
  });
});

describe('changing, deleting and closing', () => {
  const trade = 'trade';
  const order = 'order';
  const levels = { Price: 1.07, StopLoss: 0, TakeProfit: 0 };

  it.each([
    ['ModifyOrder', trade, {}, 'ErrorInvalidData'],
    ['ModifyOrder', 'unknown', levels, 'ErrorGetOrder'],
    ['ModifyOrder', 'foreign', levels, 'ErrorTradeRecordLoginMismatch'],
    ['ModifyOrder', 'closed', levels, 'ErrorIncorrectCantModifyInState'],
    ['ModifyOrder', trade, { ...levels, StopLoss: 1.08044 }, 'ErrorTradeCheckStopsFail'],
    ['ModifyOrder', trade, { ...levels, StopLoss: 1.08043 }, 'done'],
    ['ModifyOrder', order, { ...levels, Price: 1.08046 }, 'ErrorTradeCheckStopsFail'],
    ['ModifyOrder', order, levels, 'done'],
    ['DeleteOrder', 'unknown', {}, 'ErrorTradeRecordNotFound'],
    ['DeleteOrder', 'foreign', {}, 'ErrorTradeRecordLoginMismatch'],
    ['DeleteOrder', trade, {}, 'ErrorCantDeleteNotPendingOrders'],
    ['DeleteOrder', 'filled', {}, 'ErrorIncorrectOrderState'],
    ['DeleteOrder', order, {}, 'done'],
    ['CloseOrder', trade, {}, 'ErrorInvalidData'],
    ['CloseOrder', order, { Volume: 0.1 }, 'ErrorOrderNotFound'],
    ['CloseOrder', 'closed', { Volume: 0.1 }, 'ErrorOrderNotFound'],
    ['CloseOrder', 'foreign', { Volume: 0.1 }, 'ErrorTradeRecordLoginMismatch'],
    ['CloseOrder', trade, { Volume: 0.11 }, 'ErrorBadVolume'],
    ['CloseOrder', trade, { Volume: 0.015 }, 'ErrorBadVolume'],
    ['CloseOrder', trade, { Volume: 0 }, 'ErrorBadVolume'],
    ['CloseOrder', trade, { Volume: 0.1 }, 'done'],
  ] as const)('%s of a %s with %o', (call, which, given, expected) => {
    const { market } = marketAt(monday);
    const { calls } = market.orders;
    const account = newAccount(market);
    const filled = calls.PlaceOrder(account, pending('BUY_LIMIT', 1.08));
    market.movePrice('EURUSD', { bid: '1.07900' });
    market.tick();
    market.movePrice('EURUSD', { bid: '1.08044' });
    const closed = calls.PlaceOrder(account, purchase);
    calls.CloseOrder(account, { OrderId: closed, Volume: 0.1 });
    const ids = {
      filled,
      closed,
      unknown: 1,
      trade: calls.PlaceOrder(account, purchase),
      order: calls.PlaceOrder(account, pending('BUY_LIMIT', 1.06)),
      foreign: calls.PlaceOrder(newAccount(market), purchase),
    };
    const outcome = calls[call](account, { OrderId: ids[which], ...given });
    expect(outcome).toBe(expected === 'done' ? ids[which] : expected);
  });

  it('closes a part under a new id and keeps the rest under the old one', () => {
    const { market } = marketAt(monday);
    const account = newAccount(market);
    const id = market.orders.calls.PlaceOrder(account, purchase);
    const told: unknown[] = [];
    market.events.on('records', (_, change, trades) =>
      told.push(change, ...trades.map((each) => [each.id === id, each.state, each.lots.toNumber()])),
    );
    market.orders.calls.CloseOrder(account, { OrderId: id, Volume: 0.04 });
    expect(told).toEqual(['TradeOrderUpdated', [false, 4, 0.04], [true, 0, 0.06]]);
    expect(account.balance.toFixed(2)).toBe('2499.48');
  });
});

it('books swaps at each midnight, also a missed one, and a closed part takes its share', () => {
  const { market, clock } = marketAt(monday);
  const account = newAccount(market);
  for (const OrderType of ['BUY', 'SELL']) market.orders.calls.PlaceOrder(account, { ...purchase, OrderType });
  market.orders.calls.PlaceOrder(account, pending('BUY_LIMIT', 1.05));
  const charges = () => account.open.map((trade) => trade.charges?.toNumber());
  clock.time = Date.parse('2026-03-02T23:59:59Z');
  market.tick();
  expect(charges()).toEqual([undefined, undefined, undefined]);
  clock.time += 1000;
  const { equity } = market.figures(account);
  market.tick();
  expect(charges()).toEqual([-0.61, 0.24, undefined]);
  expect(market.figures(account).equity.minus(equity).toNumber()).toBe(-0.37);

  const later = marketAt('2026-03-04T09:00:00Z').market;
  later.load(market.save());
  later.tick();
  expect(later.ledger.account(account.id)?.open[0]?.charges?.toNumber()).toBe(-1.22);

  market.orders.calls.CloseOrder(account, { OrderId: account.open[0]?.id, Volume: 0.07 });
  expect([account.ended.at(-1)?.charges?.toNumber(), ...charges()]).toEqual([-0.43, -0.18, 0.24, undefined]);
  expect(
    market.ledger
      .account(account.id)
      ?.balance.minus(account.ended.at(-1)?.profit ?? 0)
      .toNumber(),
  ).toBe(2500);
});
