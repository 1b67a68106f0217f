import { BehaviorSubject, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import { HubUnavailableFailure } from '../../backend/hub/hubFailures';
import { delay } from '../../core/async/delay';
import { decimal } from '../../core/decimal';
import { Logger } from '../../core/log/logger';
import { FakeHub } from '../../testing/fakeHub';
import { silentLog } from '../../testing/silentLog';
import { testAccount } from '../../testing/testAccount';
import { AccountSockets } from './accountSockets';
import type { Quote } from './quotes/quoteBook';
import { OrderAnswerLostFailure, OrderNotSentFailure, PriceChangedFailure, RefusedFailure, StatusFailure } from './tradingFailures';
import type { HubEvent } from './tradingHub';

const account = (id: string) => testAccount({ id, tradingAccountNumber: `50${id}` });

const ownPeriods = (quotePeriod?: number) => ({ favourites: [], quotePeriod, orderPeriod: undefined });

function setUp(settings = Promise.resolve(ownPeriods()), log = silentLog) {
  const one = new FakeHub();
  const two = new FakeHub();
  const accounts = [account('1'), account('2')];
  const active = new BehaviorSubject<TradingAccount | undefined>(accounts[0]);
  const list = new BehaviorSubject<readonly TradingAccount[]>(accounts);
  const wakeUps = new Subject<void>();
  const isVisible$ = new BehaviorSubject(true);
  const network = { isOnline: true };
  const book = new Map<string, Quote>();
  const sockets = new AccountSockets({
    accounts: { accounts: list, active },
    settings: { read: () => settings },
    connector: ({ id }) => (id === '1' ? one : two).connect,
    quotes: { read: (name) => book.get(name), write: (quote) => void book.set(quote.symbol, quote) },
    wakeUps,
    isVisible$,
    isOnline: () => network.isOnline,
    defaultQuotePeriod: 500,
    log,
  });
  return { sockets, one, two, active, list, accounts, wakeUps, isVisible$, network, book };
}

const settle = (): Promise<unknown> => vi.advanceTimersByTimeAsync(0);
const buy = { type: 'buy', symbol: 'EURUSD', volume: decimal('0.1') } as const;
const quote = (b: string) => ({ s: 'EURUSD', t: '2026-03-02T09:30:12Z', b, a: '1.08422', d: 5 });

beforeEach(() => {
  vi.useFakeTimers();
  // Connections return without their random pause.
  vi.spyOn(Math, 'random').mockReturnValue(0);
});
afterEach(() => void vi.useRealTimers());

it('logs in first, with the id and number of the account', async () => {
  const { sockets, one } = setUp();
  const orders = sockets.openedOrders('1').catch(() => undefined);
  await settle();
  await orders;
  expect(one.methods).toEqual(['Login', 'ChangeUpdateBalancePeriod', 'GetOpenedOrders']);
  expect(one.calls[0]?.argument).toMatchObject({ UserId: '1', UserMt4Login: 501 });
});

it('sends the next call only after the previous reply', async () => {
  const { sockets, one } = setUp();
  await settle();
  let answer: (reply: unknown) => void = () => undefined;
  one.answer = () => new Promise((resolve) => (answer = resolve));
  void sockets.deleteOrder('1', 7).catch(() => undefined);
  void sockets.deleteOrder('1', 8).catch(() => undefined);
  await settle();
  expect(one.sent('DeleteOrder')).toHaveLength(1);
  answer({ accessFailed: 0, exception: null, status: 1 });
  await settle();
  expect(one.sent('DeleteOrder')).toMatchObject([{ OrderId: 7 }, { OrderId: 8 }]);
});

it('reconnects indefinitely, after n × 2 s up to 30 s, and at once and from the beginning when woken', async () => {
  const { one, wakeUps } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  one.isReachable = false;
  one.drop();
  await settle();
  expect(one.attempts).toBe(2);
  await vi.advanceTimersByTimeAsync(2000);
  expect(one.attempts).toBe(3);
  await vi.advanceTimersByTimeAsync(3999);
  expect(one.attempts).toBe(3);
  await vi.advanceTimersByTimeAsync(1);
  expect(one.attempts).toBe(4);
  await vi.advanceTimersByTimeAsync(600_000);
  const many = one.attempts;
  await vi.advanceTimersByTimeAsync(300_000);
  expect(one.attempts).toBe(many + 10);
  wakeUps.next();
  await settle();
  expect(one.attempts).toBe(many + 11);
  // What failed before says nothing about the network now.
  await vi.advanceTimersByTimeAsync(2000);
  expect(one.attempts).toBe(many + 12);
});

it('replaces a connection that the server has closed after a random pause, which an order ends', async () => {
  const { sockets, one } = setUp();
  vi.spyOn(Math, 'random').mockReturnValue(0.9);
  for (const wait of [() => vi.advanceTimersByTimeAsync(1_800), () => sockets.deleteOrder('1', 7)]) {
    await vi.advanceTimersByTimeAsync(10_000);
    const { attempts } = one;
    one.drop();
    await vi.advanceTimersByTimeAsync(1_000);
    expect(one.attempts).toBe(attempts);
    await wait();
    expect(one.attempts).toBe(attempts + 1);
  }
});

it('logs the number of an order, but not its volume', async () => {
  const lines: string[] = [];
  const log = new Logger('serviceSockets', 'extended', [{ write: ({ message }) => void lines.push(message) }]);
  const { sockets, one } = setUp(undefined, log);
  one.answer = () => ({ accessFailed: 0, exception: null, status: 1, orderId: 900106 });
  await settle();
  await sockets.placeOrder('1', buy);
  const [asked, answered] = lines.filter((line) => line.startsWith('PlaceOrder'));
  expect(asked).toContain('OrderType: BUY, Symbol: EURUSD, Volume: ***');
  expect(answered).toContain('orderId: 900106');
});

it('backs off from a server that accepts and closes connections', async () => {
  const { one } = setUp();
  for (let i = 0; i < 20; i++) {
    await settle();
    one.drop();
  }
  await settle();
  expect(one.attempts).toBe(1);
});

it('shows a rejected login, keeps the socket and retries later', async () => {
  const { sockets, one } = setUp();
  one.answer = () => ({ accessFailed: 0, exception: null, status: 2 });
  await settle();
  expect(sockets.connection.value).toMatchObject({
    state: 'failed',
    message: { l10NKey: 'TradeApi_EUserLoginResponseStatus_ErrorUserDisabled' },
  });
  one.answer = () => ({ accessFailed: 0, exception: null, status: 1 });
  await vi.advanceTimersByTimeAsync(2000);
  expect(sockets.connection.value.state).toBe('connected');
  expect(one.attempts).toBe(1);
});

it('one screen cannot stop the prices of another one', async () => {
  const { sockets, one } = setUp();
  await settle();
  const closeMarkets = sockets.subscribeQuotes('markets', ['EURUSD', 'GBPUSD']);
  const closeTerminal = sockets.subscribeQuotes('terminal', ['EURUSD']);
  await settle();
  closeMarkets();
  await settle();
  closeTerminal();
  await settle();
  expect(one.sent('TrySubscribeQuotes')).toEqual([['EURUSD', 'GBPUSD']]);
  expect(one.sent('TryUnsubscribeQuotes')).toEqual([['GBPUSD'], ['EURUSD']]);
});

it('requests quotes at the rate of the account, also if that is known late', async () => {
  const { sockets, one } = setUp(delay(5_000).then(() => ownPeriods(250)));
  await settle();
  sockets.subscribeQuotes('markets', ['EURUSD']);
  await vi.advanceTimersByTimeAsync(10_000);
  const asked = one.calls.filter(({ method }) => method === 'TrySubscribeQuotes');
  expect(asked.map(({ argument }) => argument.frequency)).toEqual([500, 250]);
});

it('subscribes again after each login, with one call per screen', async () => {
  const { sockets, one } = setUp();
  await settle();
  sockets.subscribeQuotes('markets', ['EURUSD']);
  sockets.subscribeQuotes('terminal', ['EURUSD', 'XAUUSD']);
  sockets.subscribeCandles('XAUUSD', 5);
  await vi.advanceTimersByTimeAsync(10_000);
  one.calls.length = 0;
  one.drop();
  await settle();
  expect(one.methods[0]).toBe('Login');
  expect(one.sent('TrySubscribeQuotes')).toEqual([['EURUSD'], ['EURUSD', 'XAUUSD']]);
  expect(one.sent('TrySubscribeRates')).toMatchObject([{ symbol: 'XAUUSD', period: 5 }]);
});

it('retries rejected subscriptions with backoff, and marks the prices as stale until then', async () => {
  const { sockets, one } = setUp();
  await settle();
  one.answer = (method) => ({ accessFailed: method.startsWith('TrySubscribe') ? 2 : 0, exception: null, status: 1 });
  const leave = sockets.subscribeQuotes('markets', ['EURUSD', 'GBPUSD']);
  sockets.subscribeCandles('XAUUSD', 5);
  const asked = () => one.sent('TrySubscribeQuotes').length;
  await settle();
  expect([asked(), [...sockets.withheld.value.quotes], [...sockets.withheld.value.candles]]).toEqual([
    1,
    ['EURUSD', 'GBPUSD'],
    ['XAUUSD 5'],
  ]);
  const counts: number[] = [];
  for (let seconds = 0; seconds < 20; seconds++) {
    await vi.advanceTimersByTimeAsync(1000);
    counts.push(asked());
  }
  expect(counts.lastIndexOf(2) - counts.indexOf(2)).toBeGreaterThan(counts.lastIndexOf(1));
  leave();
  await settle();
  expect(sockets.withheld.value.quotes.size).toBe(0);
  one.answer = () => ({ accessFailed: 0, exception: null, status: 1 });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(sockets.withheld.value.candles.size).toBe(0);
  const tries = one.sent('TrySubscribeRates').length;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(one.sent('TrySubscribeRates')).toHaveLength(tries);
});

it('pauses quotes while the app is hidden, also after reconnecting, and calls no price live before it has arrived', async () => {
  const { sockets, one, isVisible$ } = setUp();
  await settle();
  sockets.subscribeQuotes('markets', ['EURUSD']);
  await vi.advanceTimersByTimeAsync(10_000);
  const live = () => [...sockets.live.value];
  expect(live()).toEqual([]);
  one.emit('SendQuotes', quote('1.08410'));
  expect(live()).toEqual(['EURUSD']);
  isVisible$.next(false);
  expect(live()).toEqual([]);
  await settle();
  expect(one.sent('TryUnsubscribeQuotes')).toEqual([['EURUSD']]);
  one.calls.length = 0;
  one.drop();
  await settle();
  expect(one.sent('TrySubscribeQuotes')).toEqual([]);
  isVisible$.next(true);
  await settle();
  expect([one.sent('TrySubscribeQuotes'), live()]).toEqual([[['EURUSD']], []]);
});

it.each([
  ['keeps a connection that answers', 1],
  ['replaces a connection that died', 2],
])('%s after the app was hidden, and sends nothing else before', async (_, attempts) => {
  const { sockets, one, isVisible$ } = setUp();
  await settle();
  isVisible$.next(false);
  await vi.advanceTimersByTimeAsync(10_000);
  one.calls.length = 0;
  let answer: (reply: unknown) => void = () => undefined;
  one.answer = () => new Promise((resolve) => (answer = resolve));
  isVisible$.next(true);
  const orders = sockets.openedOrders('1').catch(() => undefined);
  await vi.advanceTimersByTimeAsync(2999);
  expect([sockets.connection.value.state, one.methods, one.attempts]).toEqual(['checking', ['ChangeUpdateBalancePeriod'], 1]);
  one.answer = () => ({ accessFailed: 0, exception: null, status: 1, orders: [] });
  if (attempts === 1) answer({ accessFailed: 0, exception: null });
  await vi.advanceTimersByTimeAsync(1);
  expect([sockets.connection.value.state, one.attempts, await orders]).toEqual(['connected', attempts, []]);
});

it('pauses all accounts while the app is hidden, and resumes them at once', async () => {
  const { sockets, one, two, isVisible$ } = setUp();
  await settle();
  sockets.subscribeCandles('XAUUSD', 5);
  await sockets.changeOrdersPeriod('1', 500);
  const periods = (hub: FakeHub, method: string) => hub.sent(method).map((argument) => (argument as { frequency: number }).frequency);
  const sight = () => [
    periods(one, 'ChangeUpdateBalancePeriod').at(-1),
    periods(two, 'ChangeUpdateBalancePeriod').at(-1),
    periods(one, 'ChangeUpdateOrdersPeriod').at(-1),
    one.sent('TrySubscribeRates').length - one.sent('TryUnsubscribeRates').length,
  ];
  isVisible$.next(false);
  await settle();
  expect(sight()).toEqual([0, 0, 0, 0]);
  two.drop();
  await vi.advanceTimersByTimeAsync(10_000);
  await sockets.changeOrdersPeriod('1', 700);
  expect(sight()).toEqual([0, 0, 0, 0]);
  isVisible$.next(true);
  await settle();
  expect(sight()).toEqual([1000, 1000, 700, 1]);
});

it('does not restore lists of orders that were released while disconnected', async () => {
  const { sockets, one } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  await sockets.changeOrdersPeriod('1', 500);
  one.isReachable = false;
  one.drop();
  await settle();
  await sockets.changeOrdersPeriod('1', 0);
  one.isReachable = true;
  one.calls.length = 0;
  await vi.advanceTimersByTimeAsync(10_000);
  expect([one.methods.includes('Login'), one.sent('ChangeUpdateOrdersPeriod')]).toEqual([true, []]);
});

it('moves the subscriptions to another account, and ignores late messages of the previous one', async () => {
  const { sockets, one, two, active, accounts, book } = setUp();
  const states: unknown[] = [];
  sockets.connection.subscribe(({ accountId, state }) => states.push([accountId, state]));
  await settle();
  sockets.subscribeQuotes('markets', ['EURUSD']);
  await settle();
  one.emit('SendQuotes', quote('1.08410'));
  active.next(accounts[1]);
  await settle();
  expect(one.sent('TryUnsubscribeQuotes')).toEqual([['EURUSD']]);
  expect(two.sent('TrySubscribeQuotes')).toEqual([['EURUSD']]);
  expect(states.at(-1)).toEqual(['2', 'connected']);
  one.emit('SendQuotes', quote('9.99999'));
  expect(book.get('EURUSD')?.bid).toBe('1.08410');
});

it('disconnects removed accounts', async () => {
  const { sockets, list, accounts } = setUp();
  await settle();
  list.next(accounts.slice(1));
  await expect(sockets.openedOrders('1')).rejects.toThrow(HubUnavailableFailure);
});

it('leaves no retries behind when a sign-out happens between a call and its reply', async () => {
  const { sockets, one, isVisible$ } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  one.answer = () => new Promise(() => undefined);
  sockets.subscribeQuotes('markets', ['EURUSD']);
  isVisible$.next(false);
  isVisible$.next(true);
  await settle();
  sockets.dispose();
  one.drop();
  await vi.advanceTimersByTimeAsync(300_000);
  expect(vi.getTimerCount()).toBe(0);
});

it.each([
  ['the connection breaks', async (hub: FakeHub) => hub.drop()],
  ['no answer comes', async () => void (await vi.advanceTimersByTimeAsync(45_000))],
])('reports an unknown result of an order and never resends it when %s', async (_, end) => {
  const { sockets, one } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  one.answer = (method) => (method === 'PlaceOrder' ? new Promise(() => undefined) : { accessFailed: 0, exception: null, status: 1 });
  const placed = expect(sockets.placeOrder('1', buy)).rejects.toThrow(OrderAnswerLostFailure);
  await settle();
  await end(one);
  await placed;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(one.sent('PlaceOrder')).toHaveLength(1);
});

const done = { accessFailed: 0, exception: null, status: 1, orderId: 7 };
const invocationError = () => Promise.reject(new Error("An unexpected error occurred invoking 'PlaceOrder' on the server."));

it.each([
  ['an error of the hub', invocationError, OrderAnswerLostFailure],
  ['nothing', () => null, OrderAnswerLostFailure],
  ['an exception without a text', () => ({ ...done, exception: '' }), OrderAnswerLostFailure],
  ['status 0', () => ({ ...done, status: 0 }), OrderAnswerLostFailure],
  ['a refusal', () => ({ ...done, accessFailed: 2, exception: 'TradingAccountReadonly' }), RefusedFailure],
  ['an error status', () => ({ ...done, status: 2 }), RefusedFailure],
])('takes an order as refused only if the broker says so, not after %s', async (_, answer, failure) => {
  const { sockets, one } = setUp();
  await settle();
  one.answer = answer;
  await expect(sockets.placeOrder('1', buy)).rejects.toThrow(failure);
});

it('sends no order to a connection that has been silent for five seconds and does not answer', async () => {
  const { sockets, one } = setUp();
  await settle();
  one.calls.length = 0;
  one.answer = () => new Promise(() => undefined);
  await vi.advanceTimersByTimeAsync(5_000);
  const order = expect(sockets.closeOrder('1', 5, decimal('0.1'))).rejects.toThrow(OrderNotSentFailure);
  one.isReachable = false;
  await vi.advanceTimersByTimeAsync(5_000);
  await order;
  one.isReachable = true;
  one.answer = () => done;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([one.methods[0], one.sent('CloseOrder')]).toEqual(['ChangeUpdateBalancePeriod', []]);
});

it.each([
  ['sends an order at an old price that is still the current one', '1.08422', 7],
  ['sends no order at an old price that is another one by now', '1.09', expect.any(PriceChangedFailure)],
  ['sends no order at an old price if the broker has none', undefined, expect.any(OrderNotSentFailure)],
])('%s', async (_, ask, outcome) => {
  const { sockets, one } = setUp();
  const leavePage = sockets.subscribeQuotes('terminal', ['EURUSD']);
  await settle();
  one.emit('SendQuotes', quote('1.08410'));
  await vi.advanceTimersByTimeAsync(10_000);
  // Everything else still comes.
  one.emit('SendOrders');
  one.answer = (method) => {
    if (method === 'TrySubscribeQuotes' && ask) queueMicrotask(() => one.emit('SendQuotes', { ...quote('1.08412'), a: ask }));
    return done;
  };
  const order = sockets.placeOrder('1', buy).catch((error: unknown) => error);
  leavePage();
  await vi.advanceTimersByTimeAsync(5_000);
  expect([await order, one.sent('PlaceOrder').length]).toEqual([outcome, outcome === 7 ? 1 : 0]);
});

it('confirms no price by a quote that was held up on the way', async () => {
  const { sockets, one } = setUp();
  sockets.subscribeQuotes('terminal', ['EURUSD']);
  await settle();
  one.emit('SendQuotes', quote('1.08410'));
  await vi.advanceTimersByTimeAsync(6_000);
  let answer: (reply: unknown) => void = () => undefined;
  one.answer = (method) => {
    if (method === 'TrySubscribeQuotes') queueMicrotask(() => one.emit('SendQuotes', { ...quote('1.09'), a: '1.09012' }));
    return method === 'ChangeUpdateBalancePeriod' ? new Promise((resolve) => (answer = resolve)) : done;
  };
  const order = expect(sockets.placeOrder('1', buy)).rejects.toThrow(PriceChangedFailure);
  one.emit('SendQuotes', quote('1.08411'));
  await settle();
  answer(done);
  await vi.advanceTimersByTimeAsync(5_000);
  await order;
  expect(one.sent('PlaceOrder')).toEqual([]);
});

it('logs in again when the trading server has forgotten the login', async () => {
  const { sockets, one } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  one.calls.length = 0;
  one.answer = (method) => {
    const isLoggedIn = method === 'Login' || one.methods.includes('Login');
    return isLoggedIn ? { ...done, orders: [] } : { accessFailed: 2, exception: 'NotLoggedIn' };
  };
  await expect(sockets.openedOrders('1')).rejects.toThrow();
  expect(await sockets.openedOrders('1')).toEqual([]);
});

it('does not treat an accepted order without a number as rejected', async () => {
  const { sockets } = setUp();
  await settle();
  await expect(sockets.placeOrder('1', buy)).rejects.toThrow(OrderAnswerLostFailure);
});

it('drops calls made while disconnected', async () => {
  const { sockets, one } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  one.isReachable = false;
  one.drop();
  await settle();
  await expect(sockets.placeOrder('1', buy)).rejects.toThrow(OrderNotSentFailure);
  one.isReachable = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(one.sent('PlaceOrder')).toEqual([]);
});

it('sends the first order after an outage', async () => {
  const { sockets, one } = setUp();
  await vi.advanceTimersByTimeAsync(10_000);
  one.isReachable = false;
  one.drop();
  await vi.advanceTimersByTimeAsync(60_000);
  one.isReachable = true;
  await sockets.deleteOrder('1', 7);
  expect(one.sent('DeleteOrder')).toHaveLength(1);
});

it('sends no order to a socket that has not yet noticed the loss of the network', async () => {
  const { sockets, one, network } = setUp();
  await settle();
  network.isOnline = false;
  await expect(sockets.placeOrder('1', buy)).rejects.toThrow(OrderNotSentFailure);
  expect(one.sent('PlaceOrder')).toEqual([]);
});

it('sends orders before all other calls that wait', async () => {
  const { sockets, one } = setUp();
  await settle();
  one.calls.length = 0;
  one.answer = () => delay(1000).then(() => ({ accessFailed: 0, exception: null, status: 1, orderId: 7, orders: [] }));
  for (const symbol of ['EURUSD', 'GBPUSD', 'USDJPY']) sockets.subscribeCandles(symbol, 1);
  await settle();
  void sockets.closeOrder('1', 5, decimal('0.1'));
  void sockets.placeOrder('1', buy);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(one.methods).toEqual(['TrySubscribeRates', 'CloseOrder', 'PlaceOrder', 'TrySubscribeRates', 'TrySubscribeRates']);
});

it('replaces the connection at once after a pause of some minutes, and calls wait for the new one', async () => {
  const { sockets, one, isVisible$ } = setUp();
  await settle();
  isVisible$.next(false);
  await vi.advanceTimersByTimeAsync(180_000);
  one.answer = () => ({ accessFailed: 0, exception: null, status: 1, orders: [] });
  isVisible$.next(true);
  const orders = sockets.openedOrders('1');
  await settle();
  expect([one.attempts, sockets.connection.value.state, await orders]).toEqual([2, 'connected', []]);
});

it('sends no order that had to wait for a slow reply, and says so after five seconds', async () => {
  const { sockets, one } = setUp();
  await settle();
  let answer: (reply: unknown) => void = () => undefined;
  one.answer = () => new Promise((resolve) => (answer = resolve));
  void sockets.openedOrders('1').catch(() => undefined);
  const order = expect(sockets.placeOrder('1', buy)).rejects.toThrow(OrderNotSentFailure);
  await vi.advanceTimersByTimeAsync(5_000);
  await order;
  answer({ accessFailed: 0, exception: null, orders: [] });
  await settle();
  expect(one.sent('PlaceOrder')).toEqual([]);
});

it('sends no order after the phone has slept, although its timers have stood still', async () => {
  const { sockets, one } = setUp();
  const success = { accessFailed: 0, exception: null, status: 1, orderId: 7 };
  let answer: (reply: unknown) => void = () => undefined;
  one.answer = () => new Promise((resolve) => (answer = resolve));
  await settle();
  const order = sockets.placeOrder('1', buy).catch((error: unknown) => error);
  one.answer = () => success;
  vi.setSystemTime(Date.now() + 600_000);
  answer(success);
  await settle();
  expect([one.sent('PlaceOrder'), await order]).toEqual([[], expect.any(OrderNotSentFailure)]);
});

it.each([
  [2, 'errorNoMoney'],
  [42, 'errorUnknown'],
])('maps the status %i of a rejected order and keeps the message of the server', async (status, name) => {
  const { sockets, one } = setUp();
  await settle();
  one.answer = () => ({ accessFailed: 0, exception: null, localizationKey: 'K', localizationDefault: 'No money', status, orderId: 0 });
  const failure = await sockets.placeOrder('1', buy).catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(StatusFailure);
  expect(failure).toMatchObject({ status: name, l10n: { l10NKey: 'K', defaultValue: 'No money' } });
});

it('leaves out only unreadable records, and reads the next message', async () => {
  const { sockets, one, book } = setUp();
  const events: HubEvent[] = [];
  sockets.events.subscribe((event) => events.push(event));
  await settle();
  one.emit('SendQuotes', quote('1.08410'), { ...quote('1.08411'), b: undefined });
  one.emit('SendQuotes', quote('1.08399'));
  expect(book.get('EURUSD')).toMatchObject({ bid: '1.08399', bidMove: -1, askMove: 0 });
  one.emit('SendAccountUpdate', { id: 1, name: 'A', enabled: 'perhaps', readOnly: false });
  one.emit('SendAccountUpdate', { id: 1, name: 'A', enabled: true, readOnly: true });
  expect(events).toEqual([{ accountId: '1', type: 'account', enabled: true, readOnly: true }]);
});

it('reads each trade once, without those of unknown types, and says that the list is not complete', async () => {
  const { sockets, one } = setUp();
  const events: HubEvent[] = [];
  sockets.events.subscribe((event) => events.push(event));
  await settle();
  const trade = { Id: 6, Symbol: 'EURUSD', Type: 0, TradeRecordState: 0, VolumeLots: 0.1, Price: 1.1, Profit: -2 };
  const deposit = { ...trade, Id: 7, Symbol: null, Type: 6 };
  one.emit('SendOrders', trade, { ...trade, Id: 8, Type: 99 }, trade, deposit);
  one.emit('SendOrders', trade, deposit);
  const lists = events.flatMap((event) => (event.type === 'orders' ? [event.orders] : []));
  expect(lists.map((orders) => [orders.map(({ id }) => id), orders.failures?.length])).toEqual([
    [[6, 7], 1],
    [[6, 7], undefined],
  ]);
});

it('needs only the account figures that are shown', async () => {
  const { sockets, one } = setUp();
  const events: HubEvent[] = [];
  sockets.events.subscribe((event) => events.push(event));
  await settle();
  one.emit('SendMarginUpdate', { leverage: 33.3, balance: '100', equity: '98.5', marginFree: '90', level: null, levelType: 7 });
  expect(events).toMatchObject([{ type: 'figures', figures: { leverage: 33.3, equity: decimal('98.5') } }]);
});

it('connects the selected account first, archived ones only while selected, and no more than the browser allows', async () => {
  const connected: string[] = [];
  const hub = new FakeHub();
  const accounts = Array.from({ length: 300 }, (_, i) => testAccount({ id: String(i), isArchived: i < 10 }));
  const active = new BehaviorSubject<TradingAccount | undefined>(undefined);
  const list = new BehaviorSubject<readonly TradingAccount[]>([]);
  const sockets = new AccountSockets({
    accounts: { accounts: list, active },
    settings: { read: async () => ownPeriods() },
    connector: ({ id }) => {
      connected.push(id);
      return hub.connect;
    },
    quotes: { read: () => undefined, write: () => undefined },
    wakeUps: new Subject(),
    isVisible$: new BehaviorSubject(true),
    isOnline: () => true,
    defaultQuotePeriod: 500,
    log: silentLog,
  });
  list.next(accounts);
  active.next(accounts[250]);
  await settle();
  expect([connected.length, ...connected.splice(0, 2)]).toEqual([100, '250', '10']);
  connected.length = 0;
  active.next(accounts[3]);
  await settle();
  expect(connected).toEqual(['3']);
  await expect(sockets.openedOrders('250')).rejects.toThrow(HubUnavailableFailure);
});
