import { afterEach, expect, it, vi } from 'vitest';
import { serviceUnavailable } from '../../core/failures';
import { silentLog } from '../../testing/silentLog';
import { Connectivity } from './connectivity';

afterEach(() => void vi.useRealTimers());

it('is online while any of the broker’s hosts responds, and keeps checking while offline', async () => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const answering = new Set(['/second']);
  const connectivity = new Connectivity(
    () => ['/first', '/second'],
    async (host) => answering.has(host),
    silentLog,
  );
  expect(await connectivity.check()).toBe(true);
  answering.clear();
  expect(await connectivity.check()).toBe(false);
  expect(connectivity.outage.value).toBe(serviceUnavailable);
  answering.add('/first');
  await vi.advanceTimersByTimeAsync(5_000);
  expect([connectivity.isOnline$.value, connectivity.outage.value]).toEqual([true, undefined]);
});
