import type { Client } from '../clients/state';
import { Failure } from '../http/failure';
import { consoleHeaders } from '../http/pageHeaders';
import type { Call, Routes } from '../http/routes';
import type { Hubs } from '../hub/hubs';
import { isoTime } from '../isoTime';
import type { TradingAccount } from '../market/accounts';
import type { Instrument } from '../market/instruments';
import { configurationChange } from '../rest/remoteConfiguration';
import type { World } from '../world';
import { consolePage } from './consolePage';
import { consoleScript } from './consoleScript';
import { readFault } from './faultForm';

const headers = consoleHeaders(consoleScript);

/** A week: the next opening and closing are looked for hour by hour. */
const mostMinutes = 7 * 24 * 60;

const missing = (what: string): never => {
  throw new Failure(404, `There is no such ${what}.`);
};

/** The calls that steer the sandbox. */
export function switchRoutes(routes: Routes, world: World, hubs: () => Hubs): void {
  const { clients, faults, log, market, money, notifier, sessions, settings, store, verification } = world;

  routes.open('GET', '/sandbox/', ({ reply }) => {
    reply.type('text/html; charset=utf-8').headers(headers);
    return consolePage(world);
  });

  routes.open('GET', '/sandbox/state', () => ({
    clients: clients.all.map((client) => ({
      ...client,
      documents: client.documents.map(({ files, ...rest }) => ({ ...rest, files: files.length })),
    })),
    accounts: market.accounts.map((account) => {
      const { open, ended, ...rest } = account;
      const { level, levelType, volume, ...amounts } = market.figures(account);
      const texts = Object.entries(amounts).map(([name, amount]) => [name, amount.toFixed(2)]);
      return { ...rest, ...Object.fromEntries(texts), level, levelType, volume };
    }),
    orders: market.accounts.flatMap((account) => account.open.map((trade) => ({ accountId: account.id, ...trade }))),
    movements: store.state.movements,
    settings,
  }));

  routes.open('GET', '/sandbox/codes', () =>
    store.state.codes.map(({ time, receiver, purpose, code }) => ({ time: isoTime(time), receiver, purpose, code })),
  );
  routes.open('GET', '/sandbox/requests', () => log.list());

  routes.open('POST', '/sandbox/reset', ({ body }) => {
    world.reset(body.maybe('seed', body.integer));
    hubs().drop();
  });

  routes.open('POST', '/sandbox/settings', ({ body }) => {
    const speed = body.maybe('speed', body.decimal);
    if (speed?.lte(0)) throw Failure.field('speed', 'invalid_value');
    const alwaysOpen = body.maybe('alwaysOpen', body.flag);
    if (speed) settings.speed = speed.toNumber();
    const touchSensor = body.maybe('touchSensor', body.flag);
    if (alwaysOpen !== undefined) settings.alwaysOpen = alwaysOpen;
    if (touchSensor !== undefined) settings.touchSensor = touchSensor;
  });

  routes.open('POST', '/sandbox/config', ({ request }) => {
    const changes = { ...store.state.configuration };
    for (const [key, value] of Object.entries((request.body as object | null) ?? {})) {
      const changed = configurationChange(key, value);
      if (value === null) delete changes[key];
      else if (changed === undefined) throw Failure.field(key, 'invalid_value');
      else changes[key] = changed;
    }
    store.state.configuration = changes;
  });

  const client = (call: Call): Client => clients.byId(call.parameter('id')) ?? missing('client');

  routes.open('POST', '/sandbox/clients/:id', (call) => {
    const { body } = call;
    const changed = client(call);
    const isSigned = body.maybe('isSigned', body.flag);
    const inspectionType = body.maybe('inspectionType', () => body.oneOf('inspectionType', [0, 1]));
    const status = body.maybe('statusNumber', () => body.oneOf('statusNumber', [0, 1, 2, 3, 4]));
    const card = body.maybe('bankCardStatus', () => body.oneOf('bankCardStatus', [0, 1, 2, 3]));
    changed.residenceCountryId = body.maybe('residenceCountryId', body.integer) ?? changed.residenceCountryId;
    if (isSigned !== undefined) changed.isSigned = isSigned;
    if (inspectionType !== undefined) changed.inspectionType = inspectionType;
    if (status !== undefined) verification.set(changed, 'statusNumber', status);
    if (card !== undefined) verification.set(changed, 'bankCardStatus', card);
  });

  const account = (call: Call): TradingAccount => market.account(call.parameter('id')) ?? missing('account');

  routes.open('POST', '/sandbox/accounts/:id', (call) => {
    const { body } = call;
    const change = {
      enabled: body.maybe('enabled', body.flag),
      readOnly: body.maybe('readOnly', body.flag),
      isArchived: body.maybe('isArchived', body.flag),
      balance: body.maybe('balance', body.decimal),
      leverage: body.maybe('leverage', body.count),
    };
    if (change.balance && !change.balance.eq(change.balance.round(2))) throw Failure.field('balance', 'invalid_balance');
    market.update(account(call), Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined)));
  });

  const instrument = (call: Call): Instrument => market.find(call.parameter('name')) ?? missing('instrument');

  routes.open('POST', '/sandbox/market/:name', (call) => {
    const { body } = call;
    const change = {
      open: body.maybe('open', body.flag),
      minutes: body.maybe('minutes', body.count),
      tradeMode: body.maybe('tradeMode', () => body.oneOf('tradeMode', [0, 1, 2])),
      holiday: body.maybe('holiday', body.flag),
    };
    if (change.minutes && change.minutes > mostMinutes)
      throw Failure.field('minutes', 'min_max_restriction', { min: '1', max: String(mostMinutes) });
    market.forceMarket(instrument(call).name, Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined)));
  });

  routes.open('POST', '/sandbox/price/:name', (call) => {
    const { body } = call;
    const { name } = instrument(call);
    const field = body.has('bid') ? 'bid' : 'percent';
    const value = body.decimal(field);
    if (!market.movePrice(name, field === 'bid' ? { bid: value } : { percent: value.toNumber() }))
      throw Failure.field(field, 'invalid_value');
  });

  routes.open('POST', '/sandbox/movements/:id', (call) => {
    const movement = money.find(call.parameter('id')) ?? missing('movement');
    money.order(movement, call.body.oneOf('status', [0, 1, 2, 4, 5, 6, 7, 8, 9, 10]));
    money.settle();
  });

  routes.open('POST', '/sandbox/notifications', ({ body }) => {
    const { id } = clients.byId(body.text('clientId')) ?? missing('client');
    notifier.tell(id, { source: body.text('source'), content: body.text('content'), link: body.maybe('link', body.text) });
  });

  routes.open('POST', '/sandbox/tokens/expire', ({ body }) =>
    sessions.expire(body.maybe('clientId', body.text), body.maybe('refresh', body.flag) ?? false),
  );

  routes.open('POST', '/sandbox/hub/drop', ({ body }) => {
    const which = { accountId: body.maybe('accountId', body.text), hub: body.maybe('hub', body.text) };
    hubs().drop(Object.fromEntries(Object.entries(which).filter(([, value]) => value !== undefined)));
  });

  routes.open('POST', '/sandbox/faults', ({ request, reply }) => {
    const fault = faults.add(readFault(request.body));
    reply.code(201);
    return fault;
  });
  routes.open('GET', '/sandbox/faults', () => faults.list());
  routes.open('DELETE', '/sandbox/faults', () => faults.clear());
  routes.open('DELETE', '/sandbox/faults/:id', (call) => {
    if (!faults.remove(call.parameter('id'))) missing('fault');
  });
}
