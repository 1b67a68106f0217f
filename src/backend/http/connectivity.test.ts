import { afterEach, expect, it, vi } from 'vitest';
import { silentLog } from '../../testing/silentLog';
import { Connectivity } from './connectivity';

afterEach(() => void vi.useRealTimers());

it('is online while any of the broker’s domains responds, and keeps checking while offline', async () => {
  vi.useFakeTimers();
  const answering = new Set(['/second']);
  const ping = async (domain: string) => (answering.has(domain) ? 20 : undefined);
  const connectivity = new Connectivity(['/first', '/second'], ping, silentLog);
  expect(await connectivity.check()).toBe(true);
  answering.clear();
  expect(await connectivity.check()).toBe(false);
  answering.add('/first');
  await vi.advanceTimersByTimeAsync(5_000);
  expect(connectivity.isOnline$.value).toBe(true);
});
