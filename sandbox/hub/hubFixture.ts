import { EventEmitter, once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { WebSocket } from 'ws';
import type { DepositCheck } from '../clients/inspections';
import { marketAt, monday } from '../market/marketFixture';
import { attachHubs } from './hubs';

export const alex = '11111111-1111-4111-8111-111111111111';
export const lena = '44444444-4444-4444-8444-444444444444';

type Message = Readonly<Record<string, unknown>>;

/** The three hubs on a separate server; the access token is the client's id. */
export async function openHubs() {
  const world = marketAt(monday);
  const checks = new Map<string, DepositCheck>();
  const depositEvents = new EventEmitter<{ changed: [inspectionId: string] }>();
  const sessions = new Map<string, { isEnded: boolean }>();
  const server = createServer();
  const hubs = attachHubs(server, {
    ...world,
    clientName: (clientId) => (clientId === alex ? 'Alex Morgan' : 'Lena Fischer'),
    sessionOf: (token = '') => {
      const session = { isEnded: false };
      sessions.set(token, session);
      return session;
    },
    checkToken: (token) => (token ? { kind: 'client', clientId: token } : undefined),
    depositChecks: { events: depositEvents, depositCheck: (id) => checks.get(id) ?? { status: 2 } },
    log: () => undefined,
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const origin = `ws://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const negotiate = (path: string, clientId: string) => hubs.negotiate(`${path}/negotiate`, { authorization: `Bearer ${clientId}` });

  function open(path: string, id: string, clientId: string): WebSocket {
    return new WebSocket(`${origin}${path}?id=${id}&access_token=${clientId}`);
  }

  async function connect(path: string, clientId = alex) {
    const { body } = negotiate(path, clientId);
    const socket = open(path, 'connectionToken' in body ? String(body.connectionToken) : '', clientId);
    const messages: Message[] = [];
    const arrived = new EventEmitter();
    socket.on('message', (data) => {
      for (const text of String(data).split('\u001e').filter(Boolean)) messages.push(JSON.parse(text));
      arrived.emit('message');
    });
    const closed = once(socket, 'close');
    await once(socket, 'open');
    const send = (message: object) => socket.send(`${JSON.stringify(message)}\u001e`);
    /** Returns the next matching message and skips those before it. */
    async function next(fits: (message: Message) => boolean = () => true): Promise<Message> {
      for (;;) {
        while (messages.length === 0) await once(arrived, 'message');
        const message = messages.shift();
        if (message && fits(message)) return message;
      }
    }
    let calls = 0;
    const begin = (target: string, argument: unknown): string => {
      const invocationId = String(calls++);
      send({ type: 1, invocationId, target, arguments: [argument] });
      return invocationId;
    };
    const call = async (target: string, argument: unknown): Promise<unknown> => {
      const invocationId = begin(target, argument);
      const reply = await next((message) => message.invocationId === invocationId);
      return reply.result ?? reply.error;
    };
    send({ protocol: 'json', version: 1 });
    await next();
    return { next, begin, call, closed, leave: () => socket.terminate() };
  }

  return {
    ...world,
    server,
    hubs,
    checks,
    /** Sessions of the latest connections, by token. */
    sessions,
    depositEvents,
    negotiate,
    open,
    connect,
    close: () => {
      hubs.close();
      server.close();
    },
  };
}
