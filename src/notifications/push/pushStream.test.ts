// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { PushStream } from './pushStream';

/** Tabs of one browser, and which of them have a connection. */
function browser(count: number) {
  const channels: { postMessage: (data: unknown) => void; onmessage: ((event: MessageEvent) => unknown) | null }[] = [];
  const connected = new Set<number>();
  const tabs = Array.from({ length: count }, (_, i) => {
    const channel: (typeof channels)[number] = {
      onmessage: null,
      postMessage: (data) => {
        // Messages between tabs are asynchronous.
        setTimeout(() => {
          for (const other of channels) if (other !== channel) other.onmessage?.(new MessageEvent('message', { data }));
        }, 20);
      },
    };
    channels.push(channel);
    const connect = () => {
      connected.add(i);
      return { close: () => connected.delete(i), readyState: 1, onmessage: null, onopen: null, onerror: null };
    };
    const tab = new PushStream({ channel, connect });
    tab.listen('/messages');
    return tab;
  });
  return { tabs, connected };
}

it('one tab has the connection even if all request it at once, and another takes over when it closes', () => {
  vi.useFakeTimers();
  const { tabs, connected } = browser(3);
  vi.advanceTimersByTime(100);
  expect(connected.size).toBe(1);
  vi.setSystemTime(Date.now() - 3_600_000);
  document.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(100);
  expect(connected.size).toBe(1);

  const gaps = vi.fn();
  for (const tab of tabs) tab.gaps.subscribe(gaps);
  dispatchEvent(new Event('pagehide'));
  vi.advanceTimersByTime(1500);
  expect(connected.size).toBe(1);
  expect(gaps).toHaveBeenCalled();
});

it('a hidden tab does not take over a connection, but opens one if there is no other', () => {
  vi.useFakeTimers();
  const { tabs, connected } = browser(2);
  vi.advanceTimersByTime(100);
  const [holder = 0] = connected;
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  tabs[1 - holder]?.listen('/messages?new');
  vi.advanceTimersByTime(2500);
  expect([...connected]).toEqual([holder]);
  tabs[holder]?.listen(undefined);
  tabs[1 - holder]?.listen('/messages');
  vi.advanceTimersByTime(2500);
  expect([...connected]).toEqual([1 - holder]);
  hidden.mockRestore();
});
