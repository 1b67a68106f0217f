import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import { decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { silentLog as silent } from '../../testing/silentLog';
import { testOrders } from '../../testing/testOrders';
import { defaultLots } from '../model/orderRules';
import type { Quote } from '../model/quotes/quoteBook';
import type { MarketState } from '../model/symbols/marketStatus';
import { OrderAnswerLostFailure, OrderUnconfirmedFailure } from '../model/tradingFailures';
import type { TradeRecord } from '../model/tradingHub';
import { checkOrder } from './checkOrder';
import { changeOf, OrderChangeHolder } from './orderChangeHolder';

const terms = {
  ...defaultLots,
  symbol: 'EURUSD',
  digits: 5,
  tick: decimal('0.00001'),
  distance: decimal('0.00024'),
  contract: decimal(100000),
  lotMax: decimal(50),
  conversion: { steps: [], digits: 2 },
};
const quote = { symbol: 'EURUSD', bid: '1.08410', ask: '1.08422', time: 1, bidMove: 0, askMove: 0 } as const;
const settled = () => vi.advanceTimersByTimeAsync(5);

let hub: FakeTradingHub;
const reports = { onModified: vi.fn(), onGone: vi.fn(), onFilled: vi.fn() };

async function open(order: TradeRecord, price: () => Quote | undefined = () => quote) {
  hub.open.A = [order];
  const quotes = { read: price, subscribe: () => () => undefined };
  const { orders, actions, showOutcome } = testOrders(hub, quotes);
  await settled();
  const edit = new OrderChangeHolder({
    ...{ order, terms, orders, actions, quotes, reports, log: silent },
    account: { id: 'A', currency: 'USD' } as TradingAccount,
    marketStatus: { of: () => new BehaviorSubject<MarketState | undefined>({ isOpen: true, nextChange: undefined }) },
  });
  const form = () => {
    if (!edit.state.data) throw new Error('no data');
    return { ...checkOrder(edit.state.data), change: changeOf(edit.state.data) };
  };
  return { edit, form, actions, showOutcome };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  hub = new FakeTradingHub();
});
afterEach(() => void vi.useRealTimers());

const now = (...orders: TradeRecord[]) => hub.events.next({ accountId: 'A', type: 'orders', orders });

describe('editing an order', () => {
  const pending = trade({ id: 5, type: 'buyLimit', price: '1.08' });

  it.each([
    ['filled', [trade({ id: 5, type: 'buy', price: '1.08' })], [0, 1]],
    ['deleted', [], [1, 0]],
    ['changed elsewhere', [trade({ id: 5, type: 'buyLimit', price: '1.08', stopLoss: '1.07' })], [0, 0]],
  ])('reports once when the order is %s meanwhile', async (_, orders, told) => {
    await open(pending);
    if (orders.length === 0) hub.history = [trade({ id: 5, type: 'buyLimit', state: 'deleted' })];
    now(...orders);
    now(...orders);
    await settled();
    expect([reports.onGone, reports.onFilled].map((report) => report.mock.calls.length)).toEqual(told);
  });

  it('reports that the order was filled before the response to its change, and nothing else, also if the list is outdated', async () => {
    const { edit } = await open(pending);
    hub.connection.next({ accountId: 'A', state: 'reconnecting' });
    await edit.add({ type: 'TradingPriceChanged', text: '1.083' });
    hub.answer = async (call) => call.startsWith('modify') && now(trade({ id: 5, type: 'buy', price: '1.083' }));
    await edit.add({ type: 'EditButton' });
    await settled();
    expect([reports.onModified, reports.onFilled].map((report) => report.mock.calls.length)).toEqual([0, 1]);
  });

  it('does not mistake a lost connection or its own deletion for a change elsewhere', async () => {
    const { edit, actions } = await open(pending);
    hub.connection.next({ accountId: 'A', state: 'reconnecting' });
    await settled();
    hub.connection.next({ accountId: 'A', state: 'connected' });
    await settled();
    hub.answer = async () => now();
    await actions.remove('A', pending);
    edit.finish();
    await settled();
    expect(reports.onGone).not.toHaveBeenCalled();
  });

  it('enables the button only for changes, and sends them once', async () => {
    const order = trade({ id: 5, stopLoss: '1.08' });
    const { edit, form } = await open(order);
    const stopLoss = (isOn: boolean) => edit.add({ type: 'StopLossActiveChanged', isOn });
    expect(form().change).toBeUndefined();
    await stopLoss(false);
    expect(form().change).toMatchObject({ stopLoss: undefined });
    await stopLoss(true);
    expect(form().change).toBeUndefined();
    await edit.add({ type: 'StopLossChanged', text: '1.0841' });
    expect(form().errors.stopLoss?.args).toEqual(['1.08409']);
    await edit.add({ type: 'StopLossChanged', text: '1.0835' });
    expect(form().levels.stopLoss.profit?.toString()).toBe('-7.2');
    await Promise.all([edit.add({ type: 'EditButtonTradeEditEvent' }), edit.add({ type: 'EditButtonTradeEditEvent' })]);
    expect([hub.calls.filter((call) => call.startsWith('modify')), reports.onModified.mock.calls.length]).toEqual([['modify A 5'], 1]);
  });

  it.each([
    ['buy', '1.09', '1.09048'],
    ['buy', '1.08', '1.08458'],
    ['sell', '1.08', '1.07952'],
  ] as const)('suggests a take profit that is a profit: %s at %s', async (type, price, level) => {
    const { edit, form } = await open(trade({ id: 5, type, price }));
    await edit.add({ type: 'TakeProfitActiveChanged', isOn: true });
    expect([form().levels.takeProfit.price?.toString(), form().levels.takeProfit.profit?.gt(0), form().errors]).toEqual([level, true, {}]);
  });

  it.each([
    ['known', quote],
    ['not known', undefined],
  ])('does not treat a cleared stop loss as none while the price is %s', async (_, price) => {
    const { edit } = await open(trade({ id: 5, stopLoss: '1.08' }), () => price);
    await edit.add({ type: 'StopLossChanged', text: '' });
    await edit.add({ type: 'EditButtonTradeEditEvent' });
    expect(hub.calls.filter((call) => call.startsWith('modify'))).toEqual([]);
  });

  // "1.09" may be the beginning of "1.092".
  it.each(['1.1', '1.09'])('applies changes made elsewhere, except to fields that the user has edited: %s', async (text) => {
    const { edit, form } = await open(trade({ id: 5, stopLoss: '1.08', takeProfit: '1.09' }));
    await edit.add({ type: 'TakeProfitChanged', text });
    now(trade({ id: 5, volume: '0.05', stopLoss: '1.083', takeProfit: '1.095' }));
    const { change, levels } = form();
    expect([change?.stopLoss, change?.takeProfit, levels.stopLoss.profit].join(' ')).toBe(`1.083 ${text} -6.1`);
  });

  it('does not remove a stop loss that was set elsewhere because its switch was tried out here', async () => {
    const { edit, form } = await open(trade({ id: 5 }));
    for (const isOn of [true, false]) await edit.add({ type: 'StopLossActiveChanged', isOn });
    now(trade({ id: 5, stopLoss: '1.083' }));
    expect(form().change).toBeUndefined();
  });

  it.each([
    ['took the change', [trade({ id: 5, stopLoss: '1.0835' })], 0, undefined],
    ['took the change after twenty seconds', [trade({ id: 5, stopLoss: '1.0835' })], 7, undefined],
    ['never got it', [trade({ id: 5, stopLoss: '1.08' })], 0, OrderUnconfirmedFailure],
    ['had closed the trade before', [], 0, SubmitCancelled],
  ])('finds out after a lost response that the broker %s', async (_, opened, after, failure) => {
    const { edit, showOutcome } = await open(trade({ id: 5, stopLoss: '1.08' }));
    await edit.add({ type: 'StopLossChanged', text: '1.0835' });
    // The account is polled every three seconds.
    let looks = after;
    hub.answer = async (call) => {
      if (call.startsWith('modify')) throw new OrderAnswerLostFailure();
      if (call !== 'open A' || looks-- > 0) return;
      hub.open.A = opened;
      if (opened.length === 0) hub.history = [trade({ id: 5, state: 'closedNormal' })];
    };
    const error = await edit.send({ type: 'EditButtonTradeEditEvent' }).catch((thrown: unknown) => thrown);
    expect(showOutcome.mock.calls[0]?.[0].outcome).toBe('sought');
    expect(reports.onModified).toHaveBeenCalledTimes(failure ? 0 : 1);
    if (failure) expect(error).toBeInstanceOf(failure);
  });

  it('closes a part once for a double tap', async () => {
    const order = trade({ id: 5 });
    const { actions } = await open(order);
    const rest = trade({ id: 5, volume: '0.05' });
    hub.answer = async (call) => call.startsWith('close') && now(rest);
    const close = () => actions.close('A', order, decimal('0.05'));
    expect(await Promise.all([close(), close()])).toEqual([{ isDone: true, orderId: 5, order: rest }, undefined]);
    expect(hub.calls.filter((call) => call.startsWith('close'))).toEqual(['close A 5 0.05']);
  });

  it.each([
    ['0.05', true],
    // Another device has closed a part.
    ['0.08', OrderUnconfirmedFailure],
  ])('finds out after a lost response whether the part was closed: %s is left', async (rest, outcome) => {
    const order = trade({ id: 5 });
    const { actions } = await open(order);
    hub.answer = async (call) => {
      if (call.startsWith('close')) throw new OrderAnswerLostFailure();
      hub.open.A = [trade({ id: 5, volume: rest })];
    };
    const end = actions.close('A', order, decimal('0.05')).then((ended) => ended?.isDone);
    expect(await end.catch((error: unknown) => error?.constructor)).toBe(outcome);
  });
});
