import { EMPTY } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { HubListeners } from '../../backend/hub/hubSocket';
import { silentLog } from '../../testing/silentLog';
import { depositCheck } from './depositCheck';
import { DepositStatusLink } from './depositStatusLink';

beforeEach(() => {
  vi.useFakeTimers();
  // Connections return without their random pause.
  vi.spyOn(Math, 'random').mockReturnValue(0);
});
afterEach(() => void vi.useRealTimers());

function checking(check: () => Promise<boolean> = async () => true) {
  let listeners: HubListeners | undefined;
  const calls: unknown[] = [];
  const stop = vi.fn(async () => undefined);
  const link = new DepositStatusLink({
    inspectionId: 'insp-1',
    connect: async (given) => {
      listeners = given;
      return { invoke: async (...call) => calls.push(call), stop };
    },
    wakeUps: EMPTY,
    log: silentLog,
  });
  const shown = vi.fn(check);
  const outcome = depositCheck({ link, check: shown, wait: (message) => message() });
  outcome.catch(() => undefined);
  const emit = async (message: object): Promise<void> => {
    await vi.advanceTimersByTimeAsync(0);
    listeners?.events.OnInspectionStatusChanged?.([message]);
    await vi.advanceTimersByTimeAsync(0);
  };
  return { outcome, emit, shown, calls, stop, drop: () => listeners?.onClose(undefined) };
}

it.each([
  ['passed', [{ status: 0 }, { status: 1, url: 'https://pay.example/7', transactionId: 7 }], 1],
  ['failed', [{ status: 0 }, { status: 2 }], 1],
  ['passed before', [{ status: 1, url: 'https://pay.example/7', transactionId: 7 }], 0],
  ['failed before', [{}], 0],
])('receives the result of the check: %s', async (name, messages, screens) => {
  const { outcome, emit, shown, stop } = checking();
  for (const message of messages) await emit(message);
  const isPassed = name.startsWith('passed');
  expect(await outcome).toEqual({
    status: isPassed ? 'passed' : 'failed',
    url: isPassed ? 'https://pay.example/7' : undefined,
    transactionId: isPassed ? '7' : undefined,
  });
  expect(shown).toHaveBeenCalledTimes(screens);
  expect(stop).toHaveBeenCalled();
});

it('subscribes again after a lost connection, and waits for the result', async () => {
  const { outcome, emit, calls, drop } = checking();
  await emit({ status: 0 });
  drop();
  await vi.advanceTimersByTimeAsync(2000);
  await emit({ status: 2 });
  expect((await outcome)?.status).toBe('failed');
  expect(calls).toEqual([
    ['SubscribeInspectionStatusChange', 'insp-1'],
    ['SubscribeInspectionStatusChange', 'insp-1'],
  ]);
});

it('stops waiting when the user leaves the check, and after a timeout', async () => {
  const left = checking(async () => false);
  await left.emit({ status: 0 });
  expect(await left.outcome).toBeUndefined();
  const silent = checking();
  await vi.advanceTimersByTimeAsync(90_000);
  await expect(silent.outcome).rejects.toThrow();
  expect(silent.stop).toHaveBeenCalled();
});
