import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => void vi.unstubAllGlobals());

it('closes connections when the worker fails, and opens the next ones without it', async () => {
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

  worker.dispatchEvent(new Event('error'));
  expect(socket.onclose).toHaveBeenCalledOnce();
  expect(socket.readyState).toBe(3);
  expect(quoteSocket()).toBe(WebSocket);
});
