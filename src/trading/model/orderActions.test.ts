import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { decimal } from '../../core/decimal';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { testOrders } from '../../testing/testOrders';
import type { OrderActions } from './orderActions';
import { OrderAnswerLostFailure, RefusedFailure } from './tradingFailures';
import type { TradeRecord } from './tradingHub';

const noon = Date.parse('2026-03-02T12:00:00Z');
const quotes = { read: () => ({ symbol: 'EURUSD', bid: '1.0841', ask: '1.08422', time: noon, bidMove: 0, askMove: 0 }) as const };
const buy = { type: 'buy', symbol: 'EURUSD', volume: decimal('0.1') } as const;
const justNow = new Date(noon + 2000);
const before = trade({ id: 5, stopLoss: '1.08' });
const waiting = trade({ id: 6, type: 'buyLimit' });
const bought = (id: number) => trade({ id, openTime: justNow });

/** Pages of one browser, each with the broker's present records. */
function setUp(...open: readonly TradeRecord[]) {
  const tables = new MemoryTables();
  const openPage = () => {
    const hub = new FakeTradingHub();
    hub.open.A = open;
    const list = (...records: readonly TradeRecord[]) => {
      hub.open.A = records;
      hub.history = open.filter((order) => !records.some(({ id }) => id === order.id)).map((order) => ({ ...order, state: 'deleted' }));
      hub.events.next({ accountId: 'A', type: 'orders', orders: records });
    };
    const { actions, showOutcome } = testOrders(hub, quotes, tables);
    /** Without the messages about requests of this page. */
    const told = () =>
      showOutcome.mock.calls.flatMap(([{ request, outcome, isEarlier }]) => {
        const text = typeof outcome === 'string' ? outcome : `${outcome.orderId} ${outcome.isDone}`;
        return isEarlier ? `${request.type} ${text}` : [];
      });
    return { hub, actions, told, list };
  };
  return openPage;
}

const settled = () => vi.advanceTimersByTimeAsync(50);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['order', (to: OrderActions) => to.place('A', buy), [before, waiting, bought(7)], 'place 7 true'],
  ['order that was never carried out', (to: OrderActions) => to.place('A', buy), [before, waiting], 'place missed'],
  ['partial close', (to: OrderActions) => to.close('A', before, decimal('0.04')), [trade({ id: 5, volume: '0.06' })], 'close 5 true'],
  ['deletion', (to: OrderActions) => to.remove('A', waiting), [before], 'remove 6 true'],
  [
    'change',
    (to: OrderActions) => to.modify('A', before, { orderId: 5, price: before.price, stopLoss: decimal('1.07') }),
    [trade({ id: 5, stopLoss: '1.07' })],
    'modify 5 true',
  ],
] as const)('finds the outcome of a slow request after a reload, without sending it again: %s', async (_, send, after, outcome) => {
  const openPage = setUp(before, waiting);
  const first = openPage();
  await settled();
  first.hub.answer = () => new Promise(() => undefined);
  void send(first.actions);
  await settled();

  const { hub, actions, told, list } = openPage();
  let answer = (): void => undefined;
  hub.answer = () => new Promise((resolve) => (answer = () => resolve(undefined)));
  const end = actions.resume();
  await settled();
  expect([...actions.running.value.values()]).toMatchObject([{ isLate: true, request: { symbol: 'EURUSD' } }]);
  expect(await send(actions)).toBeUndefined();
  hub.answer = async () => undefined;
  list(...after);
  answer();
  await end;
  expect([told(), actions.running.value.size]).toEqual([[outcome], 0]);
  expect(hub.calls.filter((call) => /^(place|close|delete|modify)/.test(call))).toEqual([]);

  const last = openPage();
  await last.actions.resume();
  expect(last.told()).toEqual([]);
});

it('says when an order appears that was not found in time, and never takes its repetition for it', async () => {
  const openPage = setUp(before);
  const { hub, actions, told, list } = openPage();
  await settled();
  hub.answer = async (call) => {
    if (call.startsWith('place')) throw new OrderAnswerLostFailure();
  };
  await expect(actions.place('A', buy)).rejects.toThrow('has not confirmed');
  hub.answer = async (call) => {
    if (!call.startsWith('place')) return undefined;
    list(before, bought(8));
    return 8;
  };
  expect(await actions.place('A', buy)).toMatchObject({ orderId: 8 });
  list(before, bought(8));
  await settled();
  expect(told()).toEqual([]);

  const reloaded = openPage();
  await reloaded.actions.resume();
  reloaded.list(before, bought(8));
  await settled();
  expect(reloaded.told()).toEqual([]);
  reloaded.list(before, bought(8), bought(7));
  reloaded.list(before, bought(8), bought(7));
  await settled();
  expect(reloaded.told()).toEqual(['place 7 true']);
});

describe('equal orders of two tabs', () => {
  const lose = async (call: string) => {
    if (call.startsWith('place')) throw new OrderAnswerLostFailure();
  };

  it('each find their own outcome', async () => {
    const openPage = setUp(before);
    const tabs = [openPage(), openPage()];
    let answer = (): void => undefined;
    const answered = new Promise<void>((resolve) => (answer = resolve));
    const outcomes = [];
    for (const { hub, actions } of tabs) {
      await settled();
      hub.answer = (call) => (call.startsWith('place') ? lose(call) : answered);
      outcomes.push(actions.place('A', buy));
    }
    await settled();
    for (const { list } of tabs) list(before, bought(7), bought(8));
    answer();
    expect((await Promise.all(outcomes)).map((outcome) => outcome?.orderId).sort()).toEqual([7, 8]);
  });

  it('are not mistaken for each other while the broker has answered neither', async () => {
    const openPage = setUp(before);
    const [first, second] = [openPage(), openPage()];
    await settled();
    let answer = (_: number): void => undefined;
    second.hub.answer = (call) => (call.startsWith('place') ? new Promise((resolve) => (answer = resolve)) : Promise.resolve());
    const answered = second.actions.place('A', buy);
    await settled();
    first.hub.answer = lose;
    const unanswered = first.actions.place('A', buy);
    for (const { list } of [first, second]) list(before, bought(7));
    answer(7);
    expect(await answered).toMatchObject({ orderId: 7 });
    await expect(unanswered).rejects.toThrow('has not confirmed');
  });

  it('are not mixed up if the first tab was closed before its answer', async () => {
    const openPage = setUp(before);
    const [closed, page] = [openPage(), openPage()];
    await settled();
    closed.hub.answer = () => new Promise(() => undefined);
    void closed.actions.place('A', buy);
    await settled();
    page.list(before, bought(7));
    page.hub.answer = lose;
    const outcome = page.actions.place('A', buy);
    page.list(before, bought(7), bought(8));
    expect(await outcome).toMatchObject({ orderId: 8 });
  });

  it('are both reported after both tabs were closed', async () => {
    const openPage = setUp(before);
    for (const { hub, actions } of [openPage(), openPage()]) {
      await settled();
      hub.answer = () => new Promise(() => undefined);
      void actions.place('A', buy);
      await settled();
    }
    const { hub, actions, told } = openPage();
    hub.open.A = [before, bought(7), bought(8)];
    await actions.resume();
    await settled();
    expect(told().sort()).toEqual(['place 7 true', 'place 8 true']);
  });
});

it('looks for no order that was refused before a reload', async () => {
  const openPage = setUp(before);
  const { hub, actions } = openPage();
  await settled();
  hub.answer = () => Promise.reject(new RefusedFailure());
  await expect(actions.place('A', buy)).rejects.toThrow(RefusedFailure);
  const page = openPage();
  await page.actions.resume();
  expect(page.told()).toEqual([]);
});

it('does not block the next order for long if the account answers slowly', async () => {
  const { hub, actions } = setUp()();
  await settled();
  const begun = Date.now();
  hub.answer = async (call) => {
    if (call.startsWith('place')) throw new OrderAnswerLostFailure();
    vi.setSystemTime(Date.now() + 7000);
  };
  await expect(actions.place('A', buy)).rejects.toThrow('has not confirmed');
  expect(Date.now() - begun).toBeLessThan(60_000);
});

it('knows an order that was closed before the response', async () => {
  const { hub, actions } = setUp()();
  await settled();
  hub.answer = async (call) => {
    if (!call.startsWith('place')) return undefined;
    const order = trade({ id: 7, state: 'closedNormal', closeTime: justNow });
    hub.events.next({ accountId: 'A', type: 'orderDeleted', order });
    return order.id;
  };
  const placed = actions.place('A', buy);
  await settled();
  expect(actions.running.value.size).toBe(0);
  expect(await placed).toMatchObject({ isDone: true, order: { id: 7 } });
});

it('takes no pending order that was deleted right before for a trade whose response was lost', async () => {
  const { hub, actions } = setUp()();
  await settled();
  hub.history = [trade({ id: 7, type: 'buyLimit', state: 'deleted', openTime: justNow })];
  hub.answer = async (call) => {
    if (call.startsWith('place')) throw new OrderAnswerLostFailure();
  };
  await expect(actions.place('A', buy)).rejects.toThrow('has not confirmed');
});

it('reports an order as ended only if the history says so, not for an incomplete list', async () => {
  const { hub, actions, list } = setUp(waiting)();
  await settled();
  const told = vi.fn();
  actions.ended('A', waiting).subscribe(told);
  hub.events.next({ accountId: 'A', type: 'orders', orders: [] });
  await vi.advanceTimersByTimeAsync(10_000);
  list(waiting);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told).not.toHaveBeenCalled();

  hub.answer = async () => {
    hub.answer = async () => undefined;
    throw new Error('The history cannot be read');
  };
  list();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told.mock.calls).toEqual([[expect.objectContaining({ id: 6, state: 'deleted' })]]);
});

it('reports the end of an order that an event tells, while the list and the history cannot be read', async () => {
  const { hub, actions } = setUp(waiting)();
  await settled();
  hub.connection.next({ accountId: 'A', state: 'reconnecting' });
  hub.answer = async () => {
    throw new Error('The history cannot be read');
  };
  const told = vi.fn();
  actions.ended('A', waiting).subscribe(told);
  hub.events.next({ accountId: 'A', type: 'orderDeleted', order: { ...waiting, state: 'deleted' } });
  await settled();
  expect(told).toHaveBeenCalledOnce();
});

it('does not take a trade for closed because a list is incomplete after a lost response', async () => {
  const { hub, actions } = setUp(before)();
  await settled();
  hub.answer = async (call) => {
    if (call.startsWith('close')) throw new OrderAnswerLostFailure();
  };
  hub.open.A = [];
  await expect(actions.close('A', before, before.volume)).rejects.toThrow('has not confirmed');
});

it('does not call a pending order deleted that was filled and closed before', async () => {
  const { hub, actions } = setUp(waiting)();
  await settled();
  hub.answer = async (call) => {
    if (call.startsWith('delete')) throw new OrderAnswerLostFailure();
  };
  hub.open.A = [];
  hub.history = [trade({ id: 6, type: 'buy', state: 'closedNormal' })];
  expect(await actions.remove('A', waiting)).toMatchObject({ isDone: false });
});

it('knows what is left if the broker closes less than it was asked to', async () => {
  const { hub, actions, list } = setUp(before)();
  await settled();
  hub.answer = async (call) => {
    if (call.startsWith('close')) setTimeout(() => list(trade({ id: 5, volume: '0.03' })));
  };
  const closed = actions.close('A', before, before.volume);
  await settled();
  expect((await closed)?.order?.volume.toString()).toBe('0.03');
});

it('calls no trade closed that is still open after the user has switched accounts', async () => {
  const { hub, actions } = setUp(before)();
  await settled();
  hub.connection.next({ accountId: 'B', state: 'connected' });
  await settled();
  await expect(actions.close('A', before, before.volume)).rejects.toThrow('has not confirmed');
});

it('does not block the next order while the history cannot be read', async () => {
  const { hub, actions } = setUp()();
  await settled();
  hub.answer = async (call) => {
    if (call.startsWith('place')) throw new OrderAnswerLostFailure();
    if (call.startsWith('history')) throw new Error('The history cannot be read');
  };
  await expect(actions.place('A', buy)).rejects.toThrow('has not confirmed');
});

it.each([
  ['an hour later', false, 3_601_000],
  ['after the next sign-in', true, 60_000],
])('reports no order a second time for an equal one that was lost: %s', async (_, signsOut, later) => {
  const openPage = setUp(before);
  const first = openPage();
  await settled();
  first.hub.answer = async (call) => {
    if (call.startsWith('place')) throw new OrderAnswerLostFailure();
  };
  await expect(first.actions.place('A', buy)).rejects.toThrow('has not confirmed');
  first.hub.answer = async (call) => {
    if (!call.startsWith('place')) return undefined;
    first.list(before, bought(8));
    return 8;
  };
  await first.actions.place('A', buy);
  await settled();
  if (signsOut) first.actions.dispose();
  await settled();
  const page = signsOut ? openPage() : first;
  if (signsOut) await page.actions.resume();
  await vi.advanceTimersByTimeAsync(later);
  page.list(before, bought(8), trade({ id: 9, symbol: 'GBPUSD' }));
  await settled();
  expect(page.told()).toEqual([]);
});
