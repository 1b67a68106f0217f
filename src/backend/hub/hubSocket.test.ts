import { expect, it, vi } from 'vitest';
import { hubConnector } from './hubSocket';

const handlers = new Map<string, (...args: unknown[]) => void>();

vi.mock('@microsoft/signalr', () => {
  class HubConnectionBuilder {
    withUrl = () => this;
    withKeepAliveInterval = () => this;
    withServerTimeout = () => this;
    configureLogging = () => this;
    build = () => ({ start: async () => undefined, on: handlers.set.bind(handlers), onclose: () => undefined });
  }
  return { HttpTransportType: {}, LogLevel: {}, HubConnectionBuilder };
});

it('takes records as a list or one by one, and never a broken message for an empty list', async () => {
  const tell = vi.fn();
  const connect = hubConnector({
    endpoints: { hubUrl: () => '', lookAgain: async () => undefined },
    hub: ['trading', '1', 'trade'],
    socket: () => class extends EventTarget {} as unknown as typeof WebSocket,
    tokens: { userToken: async () => 'token', expire: () => undefined },
  });
  await connect({ events: { SendOrders: tell }, onClose: () => undefined });
  const receive = handlers.get('SendOrders');
  for (const args of [[[1, 2]], [1, 2], [], [[]]]) receive?.(...args);
  expect(tell.mock.calls).toEqual([[[1, 2]], [[1, 2]], [[]]]);
});
