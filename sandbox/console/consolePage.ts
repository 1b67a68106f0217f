import { fullPhone } from '../clients/clients';
import { movementStatusNames, movementType } from '../clients/movementStatus';
import type { Fault } from '../faults';
import { escaped } from '../http/html';
import { isoTime } from '../isoTime';
import { moneyText } from '../market/rates';
import { configurationValues } from '../rest/remoteConfiguration';
import type { World } from '../world';
import { consoleScript } from './consoleScript';
import { consoleStyle } from './consoleStyle';
import { button, form, input, row, section, select } from './controls';

const statuses = ['pending', 'processing', 'approved', 'rejected', 'disabled'] as const;
const cards = ['no card', 'card processing', 'card approved', 'card rejected'] as const;
const wantedFaults: readonly (readonly [text: string, fault: object])[] = [
  ['Wrong password once', { kind: 'http-status', path: 'signin/mobile-user', status: 401, times: 1 }],
  ['Server down', { kind: 'http-status', path: '/api/', status: 503 }],
  ['Slow network', { kind: 'http-delay', path: '', ms: 3000 }],
  ['No answers', { kind: 'http-hang', path: '/api/' }],
  ['Connections cut', { kind: 'http-cut', path: '/api/' }],
  ['Money moves, its answer is lost once', { kind: 'http-lost-reply', method: 'POST', path: '/api/payments/', times: 1 }],
  [
    'A gateway gives up once, the money moves 17 s later',
    { kind: 'http-gateway', method: 'POST', path: '/api/payments/', status: 504, ms: 17_000, times: 1 },
  ],
  ['Unreadable replies', { kind: 'http-body', path: '/api/', body: '<html>' }],
  ['Hub refuses for 20 s', { kind: 'hub-connect', status: 503, seconds: 20 }],
  ['Hub leaves one handshake unanswered', { kind: 'hub-hang', hub: 'trade', times: 1 }],
  ['Trading login refused', { kind: 'hub-login', status: 2 }],
  ['Not enough money once', { kind: 'hub-status', target: 'PlaceOrder', status: 2, times: 1 }],
  ['Order call refused once', { kind: 'hub-refuse', target: 'PlaceOrder', times: 1 }],
  ['Slow hub replies', { kind: 'hub-delay', ms: 3000 }],
  ['Order reply lost once', { kind: 'hub-lost-reply', target: 'PlaceOrder', times: 1 }],
  ['Order carried out, then answered with an error once', { kind: 'hub-error', target: 'PlaceOrder', times: 1 }],
  ['Dead zone for 25 s', { kind: 'hub-hold', seconds: 25 }],
  ['Silent hub', { kind: 'hub-silent' }],
  ['Order shows up late', { kind: 'order-late', ms: 20_000, times: 1 }],
  ['Lists of orders empty for 10 s', { kind: 'orders-missing', seconds: 10 }],
  ['No EURUSD quotes', { kind: 'quotes-stop', name: 'EURUSD' }],
  ['EURUSD without a contract size', { kind: 'record', key: 'symbolName', of: 'EURUSD', fields: '{"contractSize":null}' }],
  ['EURUSD is not listed', { kind: 'record', key: 'symbolName', of: 'EURUSD', copies: 0 }],
];

/** Shows the whole state, with a button or form for every switch. */
export function consolePage(world: World): string {
  const sections = [
    section('clients', 'Clients', clientList(world)),
    section('codes', 'Codes', codeList(world)),
    section('messages', 'Messages', messageList(world)),
    section('accounts', 'Trading accounts', accountList(world)),
    section('market', 'Market', marketForms(world)),
    section('faults', 'Faults', faultForms(world)),
    section('money', 'Money', movementList(world)),
    section('settings', 'Settings', settingForms(world)),
    section('requests', 'Requests and hub messages', requestList(world)),
    section(
      'events',
      'Events',
      `${jsonList('event-list', world.received.events)}<h3>Known clients</h3>${jsonList('identity-list', world.received.identities)}`,
    ),
    section('pushes', 'Messages to closed apps', jsonList('push-list', world.received.pushes)),
    section('errors', 'Error reports', jsonList('error-list', world.received.errors)),
  ];
  const links = [...sections.join('').matchAll(/<section id="(\w+)"><h2>([^<]+)/g)].map(([, id, title]) => `<a href="#${id}">${title}</a>`);
  return `<!doctype html><html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1">
<title>Sandbox broker</title><link rel="icon" href="data:,"><style>${consoleStyle}</style></head>
<body><header><h1>Sandbox broker</h1><nav>${links.join('')}</nav></header><main>${sections.join('')}</main><div id="said" role="status"></div>
<script>${consoleScript}</script></body></html>`;
}

/** `2026-03-02 09:30 UTC` */
const when = (time: number): string => `${isoTime(time).slice(0, 16).replace('T', ' ')} UTC`;

/** Truncated, because bodies may be very long. */
const json = (value: unknown, indent?: number): string => `<pre>${escaped(JSON.stringify(value, null, indent).slice(0, 3000))}</pre>`;

/** A list that the page refreshes automatically. */
function live(id: string, rows: readonly string[], empty = 'Nothing yet'): string {
  return `<ul id="${id}" data-live>${rows.join('') || `<li class="empty">${empty}</li>`}</ul>`;
}

function clientList({ clients }: World): string {
  const rows = clients.all.map((client) => {
    const url = `/sandbox/clients/${client.id}`;
    const name = `${client.firstName} ${client.lastName}`;
    const state = `${statuses[client.statusNumber]}, ${cards[client.bankCardStatus]}, ${client.isSigned ? 'signed' : 'not signed'}`;
    return row(
      name,
      `${client.email} · +${fullPhone(client)} · ${client.password} · ${state}`,
      ...statuses.map((text, statusNumber) => (statusNumber === client.statusNumber ? '' : button(text, url, { statusNumber }))),
      ...cards.map((text, bankCardStatus) => (bankCardStatus === client.bankCardStatus ? '' : button(text, url, { bankCardStatus }))),
      button(client.isSigned ? 'unsign' : 'sign', url, { isSigned: !client.isSigned }),
      button(client.inspectionType === 0 ? 'identity check' : 'documents', url, { inspectionType: 1 - client.inspectionType }),
      button('expire documents', url, { expired: 'identity' }),
      button('expire payment details', url, { expired: 'card' }),
      button('expire tokens', '/sandbox/tokens/expire', { clientId: client.id }),
      button('end sessions', '/sandbox/tokens/expire', { clientId: client.id, refresh: true }),
    );
  });
  const names = clients.all.map((client) => [client.id, client.firstName] as const);
  const message = form(
    '/sandbox/notifications',
    'Notify',
    select('clientId', 'Client', names),
    input('source', 'Title', 'text', 'Deposit'),
    input('content', 'Text', 'text', 'Hello'),
    input('link', 'Link'),
  );
  return `${live('client-list', rows)}<h3>Notification and push</h3>${message}`;
}

function codeList({ store }: World): string {
  const rows = store.state.codes.map(({ time, receiver, purpose, code, used }) =>
    row(code, `${purpose} · ${receiver} · ${when(time)}${used ? ' · used' : ''}`),
  );
  return live('code-list', rows, 'No code was asked for yet. Each one will be 123456.');
}

/** Adds the message to the client's list and sends it as a push. */
function messageList({ store, clients }: World): string {
  const nameOf = (id: string): string => clients.all.find((client) => client.id === id)?.firstName ?? '';
  const rows = [...store.state.notifications]
    .sort((a, b) => b.date - a.date)
    .slice(0, 30)
    .map(({ clientId, date, source, content }) => row(source, `${content} · ${nameOf(clientId)} · ${when(date)}`));
  return live('message-list', rows);
}

function accountList({ market }: World): string {
  const rows = market.ledger.accounts.map((account) => {
    const url = `/sandbox/accounts/${account.id}`;
    const { equity } = market.figures(account);
    return row(
      `${account.number} ${account.live ? 'live' : 'demo'} ${account.type}`,
      `id ${account.id} · balance ${moneyText(account.balance, account.currency)} · equity ${moneyText(equity, account.currency)} · 1:${account.leverage}`,
      button(account.enabled ? 'disable' : 'enable', url, { enabled: !account.enabled }),
      button(account.readOnly ? 'writable' : 'read-only', url, { readOnly: !account.readOnly }),
      button(account.isArchived ? 'from archive' : 'archive', url, { isArchived: !account.isArchived }),
      button('drop sockets', '/sandbox/hub/drop', { accountId: account.id }),
    );
  });
  const numbers = market.ledger.accounts.map(({ id, number }) => [id, number] as const);
  const change = form(
    '/sandbox/accounts/{id}',
    'Set',
    select('id', 'Account', numbers),
    input('balance', 'Balance', 'number'),
    input('leverage', 'Leverage', 'number'),
  );
  return `${live('account-list', rows)}<h3>Balance and leverage</h3>${change}<div class="buttons">${button('Drop all sockets', '/sandbox/hub/drop')}</div>`;
}

const quickCodes = ['EURUSD', 'XAUUSD', 'US500', 'BTCUSD'];

function marketForms({ market }: World): string {
  const names = market.instruments.map(({ name }) => [name, name] as const);
  const instrument = select('name', 'Instrument', names);
  const quick = market.instruments
    .filter(({ code }) => quickCodes.includes(code))
    .map(({ name }) => {
      const url = `/sandbox/market/${name}`;
      return row(
        name,
        `${market.quote(name).bid.toFixed()}`,
        button('close 5 min', url, { open: false, minutes: 5 }),
        button('open 5 min', url, { open: true, minutes: 5 }),
        button('holiday', url, { holiday: true }),
        button('no holiday', url, { holiday: false }),
        button('no trading', url, { tradeMode: 0 }),
        button('closing only', url, { tradeMode: 1 }),
        button('full trading', url, { tradeMode: 2 }),
        button('−2 %', `/sandbox/price/${name}`, { percent: -2 }),
        button('+2 %', `/sandbox/price/${name}`, { percent: 2 }),
      );
    });
  return `<h3>Move a price</h3>${form('/sandbox/price/{name}', 'Move', instrument, input('percent', 'Percent', 'number', '-2'), input('bid', 'or to this bid'))}
<h3>Any instrument</h3>${form('/sandbox/market/{name}', 'Set trade mode', instrument, input('tradeMode', '0 none, 1 closing, 2 full', 'number', '2'))}
${live('market-list', quick)}
<div class="buttons">${button('Book the swaps of a night', '/sandbox/night')}</div>`;
}

function faultForms({ faults }: World): string {
  const active = faults
    .list()
    .map(({ id, kind, ...rest }: Fault) => row(kind, JSON.stringify(rest), button('remove', `/sandbox/faults/${id}`, {}, 'DELETE')));
  const example = JSON.stringify({ kind: 'http-status', method: 'POST', path: 'payments/v2/deposit', status: 500, times: 1 }, null, 1);
  return `${live('fault-list', active, 'No active faults')}
<div class="buttons">${wantedFaults.map(([text, fault]) => button(text, '/sandbox/faults', fault)).join('')}${button('Remove all', '/sandbox/faults', {}, 'DELETE')}</div>
<h3>Any other</h3>${form('/sandbox/faults', 'Add', `<textarea name="json" rows="7" aria-label="Fault">${escaped(example)}</textarea>`)}`;
}

function movementList({ store }: World): string {
  const names = new Map<number, string>(Object.entries(movementType).map(([name, number]) => [number, name]));
  const rows = store.state.movements
    .slice(0, 30)
    .map((movement) =>
      row(
        `${movement.id} ${names.get(movement.type) ?? ''} ${movement.accountAmount}`,
        `${movement.accountNumber || 'e-wallet'} · ${movementStatusNames.get(movement.status) ?? movement.status} · ${when(movement.date)}`,
        ...[2, 4, 5, 6, 10]
          .filter((status) => status !== movement.status)
          .map((status) => button(movementStatusNames.get(status) ?? '', `/sandbox/movements/${movement.id}`, { status })),
      ),
    );
  return live('movement-list', rows);
}

function settingForms({ settings, store }: World): string {
  const flags = Object.entries(configurationValues(store.state.configuration)).map(([key, value]) =>
    row(
      key,
      String(value),
      typeof value === 'boolean' ? button(value ? 'switch off' : 'switch on', '/sandbox/config', { [key]: !value }) : '',
      key in store.state.configuration ? button('as before', '/sandbox/config', { [key]: null }) : '',
    ),
  );
  const current = row(
    `Speed ${settings.speed}, seed ${settings.seed}`,
    settings.alwaysOpen ? 'markets always open' : 'real market hours',
    button(settings.alwaysOpen ? 'real hours' : 'always open', '/sandbox/settings', { alwaysOpen: !settings.alwaysOpen }),
    button(settings.touchSensor ? 'no touch sensor' : 'touch sensor', '/sandbox/settings', { touchSensor: !settings.touchSensor }),
    settings.touchSensor
      ? button(settings.weakSensor ? 'sensor with secrets' : 'sensor without secrets', '/sandbox/settings', {
          weakSensor: !settings.weakSensor,
        })
      : '',
    ...[1, 20].map((speed) => button(`speed ${speed}`, '/sandbox/settings', { speed })),
    button('reset everything', '/sandbox/reset'),
    button('expire all tokens', '/sandbox/tokens/expire'),
    button('end all sessions', '/sandbox/tokens/expire', { refresh: true }),
  );
  return `${live('setting-list', [current])}${form('/sandbox/reset', 'Reset', input('seed', 'with this seed', 'number', '2'))}
<h3>Remote configuration</h3>${live('configuration-list', flags)}${form('/sandbox/config', 'Set', '<textarea name="json" rows="2" aria-label="Remote configuration">{"disable_trading": true}</textarea>')}`;
}

function requestList({ log }: World): string {
  const rows = log.list().map(({ time, method, path, status, body }) => {
    const sent = body === null ? '' : json(body);
    return `<li><div><b>${escaped(method)} ${escaped(String(status))}</b><span>${time.slice(11, 19)}</span></div><span>${escaped(path)}</span>${sent}</li>`;
  });
  return live('request-list', rows);
}

function jsonList(id: string, entries: readonly object[]): string {
  const rows = entries
    .slice(-200)
    .toReversed()
    .map((entry) => `<li>${json(entry, 1)}</li>`);
  return live(id, rows);
}
