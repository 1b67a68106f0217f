import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => void vi.unstubAllGlobals());

it.each([
  ['fails', (worker: EventTarget) => worker.dispatchEvent(new Event('error'))],
  ['never answers', (_: EventTarget, socket: Pick<WebSocket, 'close'>) => socket.close()],
])('closes connections when the worker %s, and opens the next ones without it', async (_, end) => {
  vi.resetModules();
  vi.stubGlobal('CloseEvent', class extends Event {});
  const worker = Object.assign(new EventTarget(), { postMessage: vi.fn(), terminate: vi.fn() });
  vi.stubGlobal('Worker', function start() {
    return worker;
  });
  vi.stubGlobal('WebSocket', class {});
  const { quoteSocket } = await import('./quoteSocket');
  const Socket = quoteSocket();
  expect(Socket).not.toBe(WebSocket);
  const socket = new Socket('wss://broker.example/hub');
  socket.onclose = vi.fn();

  end(worker, socket);
  expect(socket.onclose).toHaveBeenCalledOnce();
  expect(socket.readyState).toBe(3);
  expect(quoteSocket()).toBe(WebSocket);
});
