import { BehaviorSubject } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { AccountFigures } from '../../accounts/model/account';
import { decimal } from '../../core/decimal';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { silentLog as silent } from '../../testing/silentLog';
import { testSymbols } from '../../testing/testSymbols';
import { HistoryStore } from './historyStore';
import { LiveProfits } from './liveProfits';
import { OrdersStore } from './ordersStore';
import { readSymbol } from './symbols/symbol';

const settled = () => new Promise((resolve) => setImmediate(resolve));

const figures = new BehaviorSubject<AccountFigures | undefined>(undefined);
const accounts = { figures: () => figures };
let hub: FakeTradingHub;
beforeEach(() => {
  hub = new FakeTradingHub();
  figures.next(undefined);
});

describe('OrdersStore', () => {
  const quotes = { read: () => undefined, subscribe: () => () => undefined };
  const start = () => {
    const profits = new LiveProfits(quotes, () => undefined);
    const listed = testSymbols();
    const store = new OrdersStore({ accounts, hub, profits, ordersPeriod: async () => 500, symbols: listed, log: silent });
    return { store, profits, listed };
  };
  const symbols = (store: OrdersStore) =>
    store.states.value.data?.trades.map(({ symbol, records }) => `${symbol} ${records.map((each) => each.volume)}`);

  it('groups the orders of an account, and subscribes to prices and lists', async () => {
    hub.open.A = [
      trade({ id: 1 }),
      trade({ id: 2, symbol: 'XAUUSD' }),
      trade({ id: 3, type: 'buyLimit' }),
      trade({ id: 4, volume: '0.2' }),
    ];
    const { store, listed } = start();
    await settled();
    expect(symbols(store)).toEqual(['EURUSD 0.1,0.2', 'XAUUSD 0.1']);
    expect(store.states.value.data?.orders.map(({ records }) => records.map(({ id }) => id))).toEqual([[3]]);
    expect(store.isLive$.value).toBe(true);
    expect(hub.calls).toEqual(['open A', 'quotes portfolio EURUSD XAUUSD', 'period A 500']);

    // The pair that converts the profits is known when the instruments are loaded.
    const gold = readSymbol({ id: 1, symbolName: 'XAUUSD', localization: {}, swapLong: '0', swapShort: '0' });
    const conversion = { steps: [{ pair: 'USDJPY.r', isInverse: false }], digits: 0 };
    listed.categories.next([{ id: 1, title: { l10NKey: '', defaultValue: '' }, symbols: [{ ...gold, conversion }] }]);
    expect(hub.calls.at(-1)).toBe('quotes portfolio EURUSD USDJPY.r XAUUSD');
  });

  it('never shows account A under B, despite late responses', async () => {
    let answerA = (): void => undefined;
    hub.open = { A: [trade({ id: 1 })], B: [trade({ id: 2, symbol: 'US500' })] };
    hub.answer = (call) =>
      call === 'open A'
        ? new Promise((resolve) => {
            answerA = () => resolve(undefined);
          })
        : Promise.resolve();
    const { store } = start();
    hub.connection.next({ accountId: 'B', state: 'connected' });
    await settled();
    answerA();
    hub.events.next({ accountId: 'A', type: 'orders', orders: hub.open.A ?? [] });
    await settled();
    expect(symbols(store)).toEqual(['US500 0.1']);
    expect(hub.calls).toContain('period A 0');
  });

  it('keeps the last data while disconnected, and reloads afterwards', async () => {
    hub.open.A = [trade()];
    const { store } = start();
    await settled();
    hub.connection.next({ accountId: 'A', state: 'reconnecting' });
    expect([symbols(store), store.isLive$.value]).toEqual([['EURUSD 0.1'], false]);
    hub.connection.next({ accountId: 'B', state: 'connecting' });
    expect(hub.calls.at(-1)).toBe('period A 0');
    hub.connection.next({ accountId: 'A', state: 'connecting' });
    hub.open.A = [];
    hub.connection.next({ accountId: 'A', state: 'connected' });
    await settled();
    expect([symbols(store), store.isLive$.value]).toEqual([[], true]);
  });

  it('follows fills, partial closes and the last closed trade', async () => {
    hub.open.A = [trade({ id: 1, volume: '0.3' }), trade({ id: 2, type: 'sellStop', symbol: 'US500' })];
    const { store } = start();
    await settled();
    const rest = trade({ id: 1, volume: '0.2' });
    hub.events.next({ accountId: 'A', type: 'ordersUpdated', orders: [trade({ id: 9, state: 'closedPart' }), rest] });
    hub.events.next({ accountId: 'A', type: 'ordersUpdated', orders: [trade({ id: 2, type: 'sell', symbol: 'US500' })] });
    expect(symbols(store)).toEqual(['EURUSD 0.2', 'US500 0.1']);
    expect(store.states.value.data?.orders).toEqual([]);
    hub.events.next({ accountId: 'A', type: 'orders', orders: [] });
    expect(symbols(store)).toEqual([]);
  });

  it('keeps known trades while a restarted trading server sends empty lists, but counts their lots', async () => {
    hub.open.A = [trade()];
    const { store } = start();
    await settled();
    const emitVolume = (volume: string) => {
      const told = { leverage: 100, balance: decimal(9), equity: decimal(9), marginFree: decimal(9), volume: decimal(volume) };
      figures.next(told);
      hub.events.next({ accountId: 'A', type: 'figures', figures: told });
    };
    emitVolume('0.1');
    hub.connection.next({ accountId: 'A', state: 'reconnecting' });
    hub.open.A = [];
    hub.connection.next({ accountId: 'A', state: 'connected' });
    await settled();
    expect([symbols(store), store.isLive$.value]).toEqual([['EURUSD 0.1'], false]);
    hub.connection.next({ accountId: 'B', state: 'connected' });
    hub.connection.next({ accountId: 'A', state: 'connected' });
    await settled();
    expect(store.states.value).toMatchObject({ isLoading: true, data: undefined });
    emitVolume('0');
    hub.events.next({ accountId: 'A', type: 'orders', orders: [] });
    expect([symbols(store), store.isLive$.value]).toEqual([[], true]);

    // Figures that never change again are outdated.
    hub.events.next({ accountId: 'A', type: 'orders', orders: [trade()] });
    emitVolume('0.1');
    for (let list = 0; list < 200; list++) hub.events.next({ accountId: 'A', type: 'orders', orders: [] });
    expect(symbols(store)).toEqual([]);
  });

  it('keeps instruments and trades in their places, whatever the order of the list', async () => {
    const [euro, gold, euros] = [trade({ id: 1 }), trade({ id: 2, symbol: 'XAUUSD' }), trade({ id: 3, volume: '0.2' })];
    hub.open.A = [euro, gold, euros];
    const { store } = start();
    await settled();
    hub.events.next({ accountId: 'A', type: 'orders', orders: [euros, gold, euro] });
    expect(symbols(store)).toEqual(['EURUSD 0.1,0.2', 'XAUUSD 0.1']);
    hub.events.next({ accountId: 'A', type: 'orders', orders: [trade({ id: 4, symbol: 'US500' }), euros, gold] });
    expect(symbols(store)).toEqual(['EURUSD 0.2', 'XAUUSD 0.1', 'US500 0.1']);
  });

  it('does not render again when only profits changed', async () => {
    hub.open.A = [trade({ id: 1 }), trade({ id: 2, symbol: 'US500' })];
    const { store, profits } = start();
    await settled();
    const before = store.states.value;
    const [onFirst, onSecond, onGroup] = [vi.fn(), vi.fn(), vi.fn()];
    profits.subscribe(1, onFirst);
    profits.subscribe(2, onSecond);
    profits.subscribe('EURUSD', onGroup);
    hub.events.next({ accountId: 'A', type: 'orders', orders: [trade({ id: 1, profit: '4.2' }), trade({ id: 2, symbol: 'US500' })] });
    expect(store.states.value).toBe(before);
    expect([onFirst, onSecond, onGroup].map((reader) => reader.mock.calls.length)).toEqual([1, 0, 1]);
    expect(profits.read('EURUSD')?.toString()).toBe('4.2');
    hub.events.next({ accountId: 'A', type: 'orderAdded', order: trade({ id: 3, profit: '-1' }) });
    expect(profits.read('EURUSD')?.toString()).toBe('3.2');
    expect(store.states.value.data?.trades[1]).toBe(before.data?.trades[1]);
  });
});

it('orders and history report an error at once when the login was rejected', async () => {
  const refused = { accountId: 'C', state: 'failed', message: { l10NKey: '', defaultValue: 'Disabled' } } as const;
  const stores = [
    new OrdersStore({ accounts, hub, profits: { take: vi.fn() }, ordersPeriod: async () => 500, symbols: testSymbols(), log: silent }),
    new HistoryStore(hub, silent),
  ];
  hub.connection.next(refused);
  for (const { states } of stores) expect([states.value.status, String(states.value.error)]).toEqual(['error', 'AppException: Disabled']);
});

describe('HistoryStore', () => {
  const closed = (id: number, closeTime: string | undefined, profit: string) =>
    trade({ id, state: 'closedNormal', profit, closeTime: closeTime === undefined ? undefined : new Date(closeTime) });

  it('groups closed trades by day with their totals', async () => {
    // Local times: the user's calendar day counts.
    hub.history = [
      closed(1, '2026-03-01T23:59:00', '100'),
      closed(2, '2026-03-02T00:01:00', '-30.5'),
      closed(3, '2026-03-02T18:00:00', '0.1'),
      closed(4, undefined, '7'),
      trade({ id: 5, type: 'balance', state: 'closedNormal', profit: '500', closeTime: new Date() }),
      trade({ id: 6, type: 'buyLimit', state: 'deleted', closeTime: new Date() }),
    ];
    const store = new HistoryStore(hub, silent);
    await settled();
    const days = () =>
      store.states.value.data?.days.map(({ date, records, profit, loss, total }) => [
        date.getDate(),
        records.map(({ id }) => id),
        `${profit} ${loss} ${total}`,
      ]);
    expect(days()).toEqual([
      [2, [3, 2], '0.1 30.5 -30.4'],
      [1, [1], '100 0 100'],
    ]);
    hub.events.next({ accountId: 'A', type: 'orderDeleted', order: closed(1, '2026-03-01T23:59:00', '100') });
    hub.events.next({ accountId: 'B', type: 'orderDeleted', order: closed(8, '2026-03-03T10:00:00', '1') });
    expect(days()).toHaveLength(2);
    hub.events.next({ accountId: 'A', type: 'orderDeleted', order: closed(7, '2026-03-03T10:00:00', '-2') });
    expect(days()?.[0]).toEqual([3, [7], '0 2 -2']);
  });
});
