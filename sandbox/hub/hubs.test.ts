import { once } from 'node:events';
import { Duplex } from 'node:stream';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { purchase } from '../market/marketFixture';
import { alex, lena, openHubs } from './hubFixture';

const tradeHub = '/api/trading/1/v1/trade';
const login = { UserId: '1001', UserMt4Login: 500001 };

let world: Awaited<ReturnType<typeof openHubs>>;
beforeEach(async () => {
  world = await openHubs();
});
afterEach(() => world.close());

it('serves a session from login to the closed trade, each reply before its events', async () => {
  const { next, begin } = await world.connect(tradeHub);
  const read = async (count: number) => {
    const messages = [];
    for (let i = 0; i < count; i++) messages.push(await next());
    return messages;
  };
  const told = (target: string, ...records: unknown[]) => ({ type: 1, target, arguments: [records] });
  const common = { accessFailed: 0, exception: null, correlationId: 'c', localizationKey: '', localizationDefault: '' };
  const idle = { leverage: 200, balance: '2500.00', equity: '2500.00', volume: '0.00', margin: '0.00', marginFree: '2500.00', level: '0' };
  const time = '2026-03-02T09:30:00Z';

  begin('Login', JSON.stringify({ ...login, correlationId: 'c' }));
  expect(await read(4)).toEqual([
    { type: 3, invocationId: '0', result: { ...common, status: 1 } },
    told('SendAccountUpdate', { id: 1001, name: 'Alex Morgan', enabled: true, readOnly: false }),
    told('SendGroupUpdate', { name: 'live-ecn-usd', currency: 'USD', marginCall: 100, marginStopout: 50 }),
    told('SendMarginUpdate', { ...idle, updated: Date.parse(time) / 1000, marginType: 0, levelType: 0 }),
  ]);

  begin('TrySubscribeQuotes', { symbols: ['EURUSD', 'NOPE', 'XAUUSD'], frequency: 500, correlationId: 'c' });
  expect(await read(2)).toEqual([
    { type: 3, invocationId: '1', result: common },
    told(
      'SendQuotes',
      { s: 'EURUSD', t: time, b: '1.08044', a: '1.08057', d: 5 },
      { s: 'XAUUSD', t: time, b: '2119.31', a: '2119.60', d: 2 },
    ),
  ]);

  begin('TrySubscribeRates', { symbol: 'EURUSD', period: 1, correlationId: 'c' });
  const candle = { t: time, o: 1.08044, h: expect.any(Number), l: expect.any(Number), c: 1.08044, v: 1 };
  expect(await read(2)).toEqual([{ type: 3, invocationId: '2', result: common }, told('SendRates', { s: 'EURUSD', p: 1, r: [candle] })]);

  begin('PlaceOrder', { ...purchase, StopLoss: 1.07, correlationId: 'c' });
  const trade = { Id: 900101, Tm: time, CTm: null, Symbol: 'EURUSD', Type: 0, TradeRecordState: 0, VolumeLots: 0.1, Digits: 5 };
  const bought = { ...trade, Price: 1.08057, ClosePrice: null, SL: 1.07, TP: 0, Comment: '', Profit: -1.3 };
  expect(await read(3)).toEqual([
    { type: 3, invocationId: '3', result: { ...common, status: 1, orderId: 900101 } },
    told('TradeOrderAdded', bought),
    told('SendMarginUpdate', expect.objectContaining({ equity: '2498.70', volume: '0.10', margin: '54.03', marginFree: '2444.67' })),
  ]);

  // Clients that are silent for more than 30 seconds may be disconnected.
  world.clock.time += 30_000;
  world.market.movePrice('EURUSD', { bid: '1.08137' });
  begin('CloseOrder', { OrderId: 900101, Volume: 0.1, correlationId: 'c' });
  const closed = { ...bought, CTm: '2026-03-02T09:30:30Z', TradeRecordState: 3, ClosePrice: '1.08137', Profit: 8 };
  expect(await next(({ target }) => target === 'TradeOrderDeleted')).toEqual(told('TradeOrderDeleted', closed));
  expect(await next(({ target }) => target === 'SendMarginUpdate')).toMatchObject(
    told('SendMarginUpdate', { balance: '2508.00', level: '0' }),
  );

  begin('ChangeUpdateOrdersPeriod', { frequency: 5, correlationId: 'c' });
  for (let i = 0; i < 2; i++)
    expect(await next(({ target }) => target === 'SendOrders')).toEqual({ type: 1, target: 'SendOrders', arguments: [[]] });
});

it('sends the finished candle together with the new one', async () => {
  const { call, next } = await world.connect(tradeHub);
  await call('Login', login);
  await call('TrySubscribeRates', { symbol: 'EURUSD', period: 1 });
  await next(({ target }) => target === 'SendRates');
  world.clock.time += 60_000;
  world.market.tick();
  expect(await next(({ target }) => target === 'SendRates')).toMatchObject({
    arguments: [
      [{ r: [{ t: '2026-03-02T09:30:00Z', o: 1.08044, h: 1.08046, l: 1.08042, c: 1.08042, v: 70 }, { t: '2026-03-02T09:31:00Z' }] }],
    ],
  });
});

describe('rejects', () => {
  const reply = (expected: object) => expect.objectContaining(expected);
  it.each([
    ['a call before the login', 'GetOpenedOrders', '{}', reply({ accessFailed: 2, exception: 'NotLoggedIn' })],
    ['the same sent as an object', 'GetOpenedOrders', {}, reply({ accessFailed: 2, exception: 'NotLoggedIn' })],
    ['a login without number', 'Login', { UserId: '1001' }, reply({ status: 3 })],
    ['a wrong number', 'Login', { ...login, UserMt4Login: 1 }, reply({ status: 4 })],
    ['an account of the other server', 'Login', { UserId: '2001', UserMt4Login: 700001 }, reply({ status: 4 })],
    ['an account of another client', 'Login', { UserId: '1004', UserMt4Login: 500004 }, reply({ status: 4 })],
    ['a reserved method', 'CloseAllOrder', {}, expect.stringContaining('Unknown method')],
    ['an argument that is no JSON', 'Login', 'no', expect.stringContaining('not a JSON')],
  ])('%s', async (_, target, argument, expected) => {
    const { call } = await world.connect(tradeHub);
    expect(await call(target, argument)).toEqual(expected);
  });

  it('orders of read-only, archived and disabled accounts', async () => {
    const readOnly = await world.connect(tradeHub, lena);
    await readOnly.call('Login', { UserId: '1006', UserMt4Login: 500006 });
    expect(await readOnly.call('PlaceOrder', purchase)).toMatchObject({ accessFailed: 2, exception: 'TradingAccountReadonly' });
    const other = await world.connect(tradeHub);
    await other.call('Login', login);
    const account = world.market.ledger.account('1001');
    if (account) world.market.ledger.update(account, { isArchived: true });
    expect(await other.call('PlaceOrder', purchase)).toMatchObject({ accessFailed: 2, exception: 'TradingAccountReadonly' });
    if (account) world.market.ledger.update(account, { enabled: false });
    expect(await other.call('PlaceOrder', purchase)).toMatchObject({ accessFailed: 2, exception: 'TradingAccountDisabled' });
  });
});

it('closes the connection of a rejected login when the account is enabled again', async () => {
  const { call, closed } = await world.connect(tradeHub, lena);
  expect(await call('Login', { UserId: '1005', UserMt4Login: 500005 })).toMatchObject({ status: 2 });
  const account = world.market.ledger.account('1005');
  if (account) world.market.ledger.update(account, { enabled: true });
  await closed;
});

it.each([
  ['a token of nobody', tradeHub, undefined, '', 401],
  ['an unknown connection token', tradeHub, 'x', alex, 404],
  ['the token of another hub', '/api/trading/2/v1/trade', undefined, alex, 404],
  ['an address without a hub', '/api/trading/3/v1/trade', undefined, alex, 501],
])('opens no socket for %s', async (_, path, token, clientId, status) => {
  const { body } = world.negotiate(tradeHub, alex);
  const id = token ?? ('connectionToken' in body ? String(body.connectionToken) : '');
  const [, response] = await once(world.open(path, id, clientId), 'unexpected-response');
  expect(response.statusCode).toBe(status);
});

it('survives a client that disconnects before the rejection', async () => {
  const socket = new Duplex({ read: () => undefined, write: (_data, _encoding, done) => done(new Error('gone')) });
  world.server.emit('upgrade', { url: '//', headers: {} }, socket, Buffer.alloc(0));
  await new Promise((resolve) => socket.once('close', resolve));
});

describe('requested faults', () => {
  const trader = async () => {
    const connection = await world.connect(tradeHub);
    await connection.call('Login', login);
    return connection;
  };
  const openOrders = () => world.market.ledger.account('1001')?.open.length;

  it('reject the negotiation', () => {
    world.faults.add({ kind: 'hub-connect', hub: 'trade', status: 503, times: 1 });
    expect([world.negotiate(tradeHub, alex).status, world.negotiate(tradeHub, alex).status]).toEqual([503, 200]);
  });

  it('return any status without running the call', async () => {
    const { call } = await trader();
    world.faults.add({ kind: 'hub-status', target: 'PlaceOrder', status: 42, times: 1 });
    expect(await call('PlaceOrder', purchase)).toMatchObject({
      status: 42,
      orderId: 0,
      localizationDefault: 'Place order error: Unknown error',
    });
    expect(openOrders()).toBe(0);
  });

  it('run an order and drop the socket before the reply', async () => {
    const { begin, closed } = await trader();
    world.faults.add({ kind: 'hub-lost-reply', target: 'PlaceOrder' });
    begin('PlaceOrder', purchase);
    await closed;
    expect(openOrders()).toBe(1);
  });

  it('run an order and answer with an error', async () => {
    const { call } = await trader();
    world.faults.add({ kind: 'hub-error', target: 'PlaceOrder', times: 1 });
    expect(await call('PlaceOrder', purchase)).toBe("An unexpected error occurred invoking 'PlaceOrder' on the server.");
    expect(openOrders()).toBe(1);
  });

  it('hold an order until the end of a dead zone, also if its client has gone', async () => {
    const [gone, waiting] = [await trader(), await trader()];
    const { id } = world.faults.add({ kind: 'hub-hold', seconds: 60 });
    gone.begin('PlaceOrder', purchase);
    gone.leave();
    await gone.closed;
    const answer = waiting.call('PlaceOrder', purchase);
    expect(openOrders()).toBe(0);
    world.faults.remove(id);
    expect(await answer).toMatchObject({ status: 1 });
    expect(openOrders()).toBe(2);
  });

  it('empty the lists of orders', async () => {
    const { call } = await trader();
    await call('PlaceOrder', purchase);
    world.faults.add({ kind: 'orders-missing', seconds: 5 });
    expect(await call('GetOpenedOrders', {})).toMatchObject({ status: 1, orders: [] });
    world.clock.time += 5000;
    expect(await call('GetOpenedOrders', {})).toMatchObject({ orders: [{ Symbol: 'EURUSD' }] });
  });

  it('hide a late order until its time', async () => {
    const { call, next } = await trader();
    world.faults.add({ kind: 'order-late', ms: 20_000, times: 1 });
    world.faults.add({ kind: 'order-late', ms: 90_000, clientId: lena });
    expect(await call('PlaceOrder', purchase)).toMatchObject({ status: 1 });
    expect(await call('GetOpenedOrders', {})).toMatchObject({ orders: [] });
    world.clock.time += 20_000;
    world.market.tick();
    await next(({ target }) => target === 'TradeOrderAdded');
    expect(await call('GetOpenedOrders', {})).toMatchObject({ orders: [{ Symbol: 'EURUSD' }] });
  });

  it('pause and resume the messages of one account', async () => {
    const { begin, next } = await trader();
    const { id } = world.faults.add({ kind: 'hub-silent', accountId: '1001' });
    begin('GetOpenedOrders', {});
    const other = await world.connect(tradeHub, lena);
    expect(await other.call('Login', { UserId: '1004', UserMt4Login: 500004 })).toMatchObject({ status: 1 });
    world.faults.remove(id);
    const answered = begin('GetOpenedOrders', {});
    expect(await next(({ type }) => type === 3)).toMatchObject({ invocationId: answered });
  });

  it('drop the sockets of one account only', async () => {
    const dropped = await trader();
    const other = await world.connect(tradeHub, lena);
    await other.call('Login', { UserId: '1004', UserMt4Login: 500004 });
    world.hubs.drop({ accountId: '1001' });
    await dropped.closed;
    expect(await other.call('GetOpenedOrders', {})).toMatchObject({ status: 1 });
  });
});

it('closes the connections of a session that was ended', async () => {
  const { closed } = await world.connect(tradeHub, lena);
  Object.assign(world.sessions.get(lena) ?? {}, { isEnded: true });
  await closed;
});

it('sends the hours of all markets at first and then only changes', async () => {
  const { next } = await world.connect('/api/symbols/1/v1/symbols/settings');
  const first = { id: 1, name: 'EURUSD', marketOpenFrom: '2026-03-08T22:00:00Z', marketOpenTo: '2026-03-06T22:00:00Z', tradeMode: 2 };
  expect(await next()).toEqual({
    type: 1,
    target: 'OnSymbolMarketStatusChanged',
    arguments: [expect.arrayContaining([first, expect.objectContaining({ id: 60 })])],
  });
  world.market.sessions.force(world.market.instrument('EURUSD'), { tradeMode: 1 });
  expect(await next()).toMatchObject({ arguments: [[{ ...first, tradeMode: 1 }]] });
});

it('sends the status and the result of a liveness check', async () => {
  const { call, next } = await world.connect('/api/payments/v1/deposit-stream');
  world.checks.set('insp-1', { status: 0 });
  const passed = { status: 1, url: 'http://x/pay/tx-105', transactionId: 'tx-105' } as const;
  expect(await call('SubscribeInspectionStatusChange', 'insp-1')).toMatchObject({ accessFailed: 0, correlationId: null });
  expect(await next()).toEqual({ type: 1, target: 'OnInspectionStatusChanged', arguments: [{ status: 0 }] });
  world.checks.set('insp-1', passed);
  world.depositEvents.emit('changed', 'insp-2');
  world.depositEvents.emit('changed', 'insp-1');
  expect(await next()).toEqual({ type: 1, target: 'OnInspectionStatusChanged', arguments: [passed] });
});
