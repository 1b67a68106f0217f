import { randomUUID } from 'node:crypto';
import { type IncomingHttpHeaders, type IncomingMessage, type Server, STATUS_CODES } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { changedRecords } from '../changedRecords';
import { type Clock, systemClock } from '../clock';
import { Failure } from '../http/failure';
import type { CheckToken } from '../tokens';
import { Channel, type Invocation } from './channel';
import { ConnectionTokens } from './connectionTokens';
import { type DepositChecks, DepositSession } from './depositSession';
import { faultFits } from './faultFits';
import { HoursSession } from './hoursSession';
import { Repeated } from './repeated';
import { type TradeParts, TradeSession } from './tradeSession';

interface Owner {
  readonly isEnded?: boolean;
}

interface HubParts extends TradeParts {
  readonly depositChecks: DepositChecks;
  readonly checkToken: CheckToken;
  /** The session that owns the token. Connections end with it, but survive the token. */
  readonly sessionOf: (token: string | undefined) => Owner | undefined;
  readonly clock?: Clock;
  /** Logs calls, replies and events, but not the continuous prices and account figures. */
  log(entry: { readonly method: string; readonly path: string; readonly status: string; readonly body: unknown }): void;
}

export interface Hubs {
  /** `path`: the hub's path, with or without `/negotiate`. */
  negotiate(path: string, headers: IncomingHttpHeaders): { status: number; body: object };
  /** Breaks open sockets: all, those of one account or those of one hub. */
  drop(which?: { readonly accountId?: string; readonly hub?: string }): void;
  close(): void;
}

type HubName = 'trade' | 'symbols/settings' | 'deposit-stream';

interface Session {
  readonly accountId: string | undefined;
  called(invocation: Invocation): void;
  close(): void;
}

interface Connection {
  readonly hub: HubName;
  readonly channel: Channel;
  readonly accountId: string | undefined;
  readonly owner: Owner | undefined;
}

const addresses: readonly (readonly [RegExp, HubName])[] = [
  [/^\/api\/trading\/([12])\/v1\/trade$/, 'trade'],
  [/^\/api\/symbols\/([12])\/v1\/symbols\/settings$/, 'symbols/settings'],
  [/^\/api\/payments\/v1\/deposit-stream$/, 'deposit-stream'],
];

/** Far more than any call needs. */
const maxBytes = 1024 * 1024;

const streams: ReadonlySet<unknown> = new Set(['SendQuotes', 'SendRates', 'SendOrders', 'SendMarginUpdate']);

/** The second set of URLs leads to the same hubs. */
const plainPath = (path: string): string => path.replace(/^\/api-b\//, '/api/').replace(/\/negotiate$/, '');

function hubAt(path: string): { hub: HubName; serverId: string } | undefined {
  for (const [address, hub] of addresses) {
    const match = address.exec(path);
    if (match) return { hub, serverId: match[1] ?? '' };
  }
  return undefined;
}

const bearer = ({ authorization }: IncomingHttpHeaders): string | undefined => /^Bearer (.+)$/i.exec(authorization ?? '')?.[1];

function refuse(socket: Duplex, status: number): void {
  // The client may disconnect before the rejection is sent.
  socket.on('error', () => socket.destroy());
  socket.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`);
}

/** Attaches the three hubs to a server. */
export function attachHubs(server: Server, parts: HubParts): Hubs {
  const { market, faults, checkToken, sessionOf, depositChecks, log, clock = systemClock } = parts;
  const sockets = new WebSocketServer({ noServer: true, maxPayload: maxBytes });
  const tickets = new ConnectionTokens(clock);
  const connections = new Set<Connection>();
  const unanswered = new Set<Duplex>();
  const beat = new Repeated(() => {
    for (const { channel, owner } of connections) {
      if (owner?.isEnded) channel.cut();
      else channel.beat();
    }
  });
  beat.every(1000);

  /** A message ends with a separator. */
  const changedMessage = (text: string): string =>
    faults.list().some(({ kind }) => kind === 'record')
      ? JSON.stringify(changedRecords(JSON.parse(text.slice(0, -1)), faults)) + text.slice(-1)
      : text;

  const clientOf = (token: string | undefined): string | undefined => checkToken(token)?.clientId;

  function connect(socket: WebSocket, hub: HubName, serverId: string, clientId: string, token: string | undefined): void {
    let session: Session | undefined;
    const outlet = {
      send: (text: string) => socket.send(changedMessage(text)),
      close: () => socket.close(),
      terminate: () => socket.terminate(),
    };
    const channel: Channel = new Channel(outlet, clock, {
      opened: () => {
        if (hub === 'trade') session = new TradeSession(parts, channel, clientId, serverId);
        else if (hub === 'deposit-stream') session = new DepositSession(depositChecks, channel, clientId);
        else session = new HoursSession(market, channel);
      },
      called: (invocation) => session?.called(invocation),
      isSilent: () =>
        faults.list().some((fault) => fault.kind === 'hub-silent' && faultFits({ accountId: session?.accountId, clientId })(fault)),
      isHeld: () => faults.list().some((fault) => fault.kind === 'hub-hold' && faultFits({ clientId })(fault)),
      log: (direction, message) => {
        if ('target' in message && streams.has(message.target)) return;
        log({ method: direction === 'in' ? 'HUB ←' : 'HUB →', path: hub, status: '', body: message });
      },
    });
    const connection: Connection = {
      hub,
      channel,
      owner: sessionOf(token),
      get accountId() {
        return session?.accountId;
      },
    };
    connections.add(connection);
    socket.on('message', (data) => channel.receive(String(data)));
    socket.on('error', () => channel.cut());
    // Calls that were sent before the end are still carried out.
    const end = (): void => {
      connections.delete(connection);
      session?.close();
    };
    socket.on('close', () => channel.inTurn(end));
  }

  /** Keeps the socket open without a response, until the client or the server closes it. */
  function ignore(socket: Duplex): void {
    unanswered.add(socket);
    const end = (): void => void socket.destroy();
    socket
      .on('error', end)
      .on('end', end)
      .on('close', () => unanswered.delete(socket))
      .resume();
  }

  const onUpgrade = (request: IncomingMessage, socket: Duplex, head: Buffer): void => {
    const [address = '', search] = (request.url ?? '').split('?');
    const query = new URLSearchParams(search);
    const path = plainPath(address);
    const at = hubAt(path);
    const token = bearer(request.headers) ?? query.get('access_token') ?? undefined;
    const clientId = clientOf(token);
    if (!at) refuse(socket, 501);
    else if (clientId === undefined) refuse(socket, 401);
    else if (!tickets.take(query.get('id') ?? '', path)) refuse(socket, 404);
    else if (faults.take('hub-hang', faultFits({ hub: at.hub, clientId }))) ignore(socket);
    else sockets.handleUpgrade(request, socket, head, (webSocket) => connect(webSocket, at.hub, at.serverId, clientId, token));
  };
  server.on('upgrade', onUpgrade);

  const drop: Hubs['drop'] = ({ accountId, hub } = {}) => {
    for (const connection of [...connections])
      if ((accountId ?? connection.accountId) === connection.accountId && (hub ?? connection.hub) === connection.hub)
        connection.channel.cut();
  };

  return {
    negotiate(path, headers) {
      const hubPath = plainPath(path);
      const at = hubAt(hubPath);
      const clientId = clientOf(bearer(headers));
      if (!at) return { status: 501, body: new Failure(501).body };
      if (clientId === undefined) return { status: 401, body: new Failure(401).body };
      const fault = faults.take('hub-connect', faultFits({ hub: at.hub, clientId }));
      if (fault) return { status: Number(fault.status), body: new Failure(Number(fault.status)).body };
      const availableTransports = [{ transport: 'WebSockets', transferFormats: ['Text'] }];
      const body = { negotiateVersion: 1, connectionId: `c-${randomUUID()}`, connectionToken: tickets.issue(hubPath), availableTransports };
      return { status: 200, body };
    },
    drop,
    close() {
      server.off('upgrade', onUpgrade);
      beat.every(0);
      drop();
      for (const socket of unanswered) socket.destroy();
      sockets.close();
    },
  };
}
