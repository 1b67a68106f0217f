import { afterEach, expect, it, vi } from 'vitest';
import { delay } from '../../core/async/delay';
import { hubConnector } from './hubSocket';

const handlers = new Map<string, (...args: unknown[]) => void>();
/** Milliseconds for the negotiation and for the socket. */
const times = { negotiation: 0, socket: 0 };
const silent = { negotiation: 600_000 };
const refused = { negotiation: 100, socket: -1 };

vi.mock('@microsoft/signalr', () => {
  class HubConnectionBuilder {
    Socket: new (address: string) => unknown = EventTarget;
    withUrl = (_: string, { WebSocket }: { WebSocket: HubConnectionBuilder['Socket'] }) => {
      this.Socket = WebSocket;
      return this;
    };
    withKeepAliveInterval = () => this;
    withServerTimeout = () => this;
    configureLogging = () => this;
    build = () => ({
      start: async () => {
        await delay(times.negotiation);
        if (times.socket < 0) throw new Error('Refused');
        new this.Socket('');
        await delay(times.socket);
      },
      stop: async () => undefined,
      on: handlers.set.bind(handlers),
      onclose: () => undefined,
    });
  }
  return { HttpTransportType: {}, LogLevel: {}, HubConnectionBuilder };
});

const connector = () =>
  hubConnector({
    endpoints: { hubUrl: () => '', lookAgain: async () => undefined },
    hub: ['trading', '1', 'trade'],
    socket: () =>
      class extends EventTarget {
        close = () => undefined;
      } as unknown as typeof WebSocket,
    tokens: { userToken: async () => 'token', expire: () => undefined },
  });
const connectTo = (events = {}) => connector()({ events, onClose: () => undefined });

afterEach(() => void vi.useRealTimers());

it('takes records as a list or one by one, and never a broken message for an empty list', async () => {
  const handler = vi.fn();
  await connectTo({ SendOrders: handler });
  const receive = handlers.get('SendOrders');
  for (const args of [[[1, 2]], [1, 2], [], [[]]]) receive?.(...args);
  expect(handler.mock.calls).toEqual([[[1, 2]], [[1, 2]], [[]]]);
});

it.each([
  ['connects over a slow network', { negotiation: 4_000, socket: 15_000 }, 19_000, 'connected'],
  ['gives up after ten seconds if a fast broker leaves the handshake unanswered', { negotiation: 100, socket: 60_000 }, 10_100, 'failed'],
])('%s', async (_, network, time, end) => {
  vi.useFakeTimers();
  Object.assign(times, network);
  let state = 'connecting';
  connectTo().then(
    () => (state = 'connected'),
    () => (state = 'failed'),
  );
  await vi.advanceTimersByTimeAsync(time - 1);
  expect(state).toBe('connecting');
  await vi.advanceTimersByTimeAsync(1);
  expect(state).toBe(end);
});

it('gives a slow network more time for the negotiation after a silence, but not after refusals', async () => {
  vi.useFakeTimers();
  const connect = connector();
  const waits: number[] = [];
  for (const network of [refused, refused, silent, silent, { negotiation: 100, socket: 60_000 }]) {
    Object.assign(times, network);
    const begun = Date.now();
    let isOver = false;
    void connect({ events: {}, onClose: () => undefined }).catch(() => (isOver = true));
    while (!isOver) await vi.advanceTimersByTimeAsync(100);
    waits.push(Date.now() - begun);
  }
  expect(waits).toEqual([100, 100, 10_000, 20_000, 10_100]);
});
