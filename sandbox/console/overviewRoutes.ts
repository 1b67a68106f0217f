import { Failure } from '../http/failure';
import { consoleHeaders } from '../http/pageHeaders';
import type { Routes } from '../http/routes';
import type { Hubs } from '../hub/hubs';
import { isoTime } from '../isoTime';
import { moneyText } from '../market/rates';
import { configurationChange } from '../rest/remoteConfiguration';
import type { World } from '../world';
import { consolePage } from './consolePage';
import { consoleScript } from './consoleScript';

const headers = consoleHeaders(consoleScript);

/** The console page, the state it shows, and global settings. */
export function overviewRoutes(routes: Routes, world: World, hubs: () => Hubs): void {
  const { clients, log, market, settings, store } = world;

  routes.open('GET', '/sandbox/', ({ reply }) => {
    reply.type('text/html; charset=utf-8').headers(headers);
    return consolePage(world);
  });

  routes.open('GET', '/sandbox/state', () => ({
    clients: clients.all.map((client) => ({
      ...client,
      documents: client.documents.map(({ files, ...rest }) => ({ ...rest, files: files.length })),
    })),
    accounts: market.ledger.accounts.map((account) => {
      const { open, ended, ...rest } = account;
      const { level, levelType, volume, ...amounts } = market.figures(account);
      const texts = Object.entries(amounts).map(([name, amount]) => [name, moneyText(amount, account.currency)]);
      return { ...rest, ...Object.fromEntries(texts), level, levelType, volume };
    }),
    orders: market.ledger.accounts.flatMap((account) => account.open.map((trade) => ({ accountId: account.id, ...trade }))),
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
    const weakSensor = body.maybe('weakSensor', body.flag);
    if (alwaysOpen !== undefined) settings.alwaysOpen = alwaysOpen;
    if (touchSensor !== undefined) settings.touchSensor = touchSensor;
    if (weakSensor !== undefined) settings.weakSensor = weakSensor;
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
}
