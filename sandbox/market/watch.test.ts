/*
 * Runs the checks of Watch on a whole market: each test places orders, moves the EURUSD bid and
 * lets one tick pass, then compares the events and the account. The cases lie close to both sides
 * of each limit, so that a mix-up of bid and ask or a wrong comparison shows.
 */
import { Big } from 'big.js';
import { expect, it } from 'vitest';
import type { TradingEvent } from './events';
import { marketAt, monday, newAccount, purchase } from './marketFixture';

function trading(balance?: string) {
  const world = marketAt(monday);
  const account = newAccount(world.market, balance);
  const events: TradingEvent['kind'][] = [];
  // Only the kinds of this account's events are kept, in their order; other accounts share the
  // same market.
  world.market.events.on('trading', (event) => event.account === account && events.push(event.kind));
  // A move alone triggers nothing; the orders are checked in the tick after it.
  const at = (bid: string) => {
    world.market.movePrice('EURUSD', { bid });
    world.market.tick();
  };
  return { ...world, account, events, at };
}

// The ask is 13 ticks above the bid.
it.each([
  ['BUY_LIMIT', 1.07, '1.06988', undefined],
  ['BUY_LIMIT', 1.07, '1.06900', '1.07'],
  ['BUY_STOP', 1.09, '1.08986', undefined],
  ['BUY_STOP', 1.09, '1.08990', '1.09003'],
  ['SELL_LIMIT', 1.09, '1.08999', undefined],
  ['SELL_LIMIT', 1.09, '1.09100', '1.09'],
  ['SELL_STOP', 1.07, '1.07001', undefined],
  ['SELL_STOP', 1.07, '1.06900', '1.069'],
])('%s at %d with the bid at %s', (OrderType, Price, bid, filledAt) => {
  // Buy orders look at the ask: a bid of 1.06988 means 1.07001, just too high for a limit of 1.07.
  // Limits fill at their own price, stops at the market, so the buy stop at 1.09 gets 1.09003.
  const { market, account, events, at } = trading();
  const id = market.orders.calls.PlaceOrder(account, { ...purchase, OrderType, Price });
  at(bid);
  expect(events).toEqual(filledAt ? ['filled'] : []);
  expect(account.open).toMatchObject([{ id, type: filledAt ? (OrderType.startsWith('BUY') ? 0 : 1) : expect.any(Number) }]);
  if (filledAt) expect(account.open[0]?.price.toString()).toBe(filledAt);
});

it.each([
  ['BUY', 1.07, 1.09, '1.06900', 'stopLoss', '1.069'],
  ['BUY', 1.07, 1.09, '1.09100', 'takeProfit', '1.09'],
  ['SELL', 1.09, 1.07, '1.08987', 'stopLoss', '1.09'],
  ['SELL', 1.09, 1.07, '1.06900', 'takeProfit', '1.07'],
  ['SELL', 1.09, 1.07, '1.06988', undefined, undefined],
])('%s with stop loss %d and take profit %d at a bid of %s', (OrderType, StopLoss, TakeProfit, bid, kind, closePrice) => {
  const { market, account, events, at } = trading();
  market.orders.calls.PlaceOrder(account, { ...purchase, OrderType, StopLoss, TakeProfit });
  // Sell trades close at the ask: a bid of 1.08987 gives exactly 1.09 and reaches the stop loss,
  // while 1.06988 gives 1.07001 and misses the take profit.
  at(bid);
  expect(events).toEqual(kind ? [kind] : []);
  expect(account.ended.at(-1)?.closePrice?.toString()).toBe(closePrice);
});

it('deletes a pending order that cannot be paid at its price', () => {
  const { market, account, at } = trading();
  market.orders.calls.PlaceOrder(account, { ...purchase, OrderType: 'BUY_LIMIT', Price: 1.07, Volume: 5 });
  at('1.06900');
  expect(account).toMatchObject({ open: [], ended: [{}, { state: 6, comment: 'no money' }] });
});

it('triggers a margin call, then a stop-out at half of its level', () => {
  const { market, account, events, at } = trading();
  market.movePrice('EURUSD', { bid: '1.08409' });
  market.orders.calls.PlaceOrder(account, { ...purchase, Volume: 4 });
  // The figures are read before the tick, because the tick may close the trade. Emptying the
  // events each time assigns them to their own step.
  const seen = ['1.08410', '1.08339', '1.08341', '1.08338', '1.08410', '1.08339', '1.08068'].map((bid) => {
    market.movePrice('EURUSD', { bid });
    const { equity, level, levelType } = market.figures(account);
    market.tick();
    return [equity.toFixed(2), level.toFixed(2), levelType, events.splice(0).join()];
  });
  // 100.35 ends the level but not the margin call, so 99.80 stays silent. Only 113.08 is high
  // enough to allow a second call.
  expect(seen).toEqual([
    ['2452.00', '113.08', 0, ''],
    ['2168.00', '99.98', 1, 'marginCall'],
    ['2176.00', '100.35', 0, ''],
    ['2164.00', '99.80', 1, ''],
    ['2452.00', '113.08', 0, ''],
    ['2168.00', '99.98', 1, 'marginCall'],
    ['1084.00', '49.99', 2, 'stopOut'],
  ]);
  expect(account).toMatchObject({ open: [], ended: [{}, { comment: 'stop out' }], balance: new Big('1084') });
  at('1.08000');
  expect(events).toEqual([]);
});

it('closes one trade a second, the largest loss first, and never leaves a negative balance', () => {
  const { market, account, events, at } = trading('1000');
  for (const Volume of [0.5, 0.9]) market.orders.calls.PlaceOrder(account, { ...purchase, Volume });
  at('0.97240');
  expect(account.open.map(({ lots }) => lots.toNumber())).toEqual([0.5]);
  // The balance may be negative between the two stop-outs; it is levelled once no trade is left.
  expect(account.balance.lt(0)).toBe(true);
  market.tick();
  expect(events).toEqual(['marginCall', 'stopOut', 'stopOut']);
  expect(account).toMatchObject({ open: [], balance: new Big(0) });
  // The ended records include the deposit and the compensation, so their sum must equal the
  // balance.
  expect(account.ended.reduce((sum, { profit }) => sum.plus(profit), new Big(0)).toNumber()).toBe(0);
});
