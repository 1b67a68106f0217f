import { expect, it, vi } from 'vitest';
import { exponential, retry } from './retry';
import { Sequencer } from './sequencer';

it('a sequencer keeps the order and continues after a failure', async () => {
  const queue = new Sequencer();
  const order: string[] = [];
  const slow = queue.run(async () => {
    await new Promise((resolve) => setTimeout(resolve));
    order.push('slow');
    throw new Error('no luck');
  });
  const quick = queue.run(() => order.push('quick'));
  await expect(slow).rejects.toThrow('no luck');
  await quick;
  expect(order).toEqual(['slow', 'quick']);
});

it.each([
  ['until it succeeds', { failures: 4 }, 'done', [10, 20, 25, 25]],
  ['only as often as there are delays', { failures: 9, delays: [1, 2] }, 'failure 3', [1, 2]],
  ['never after an error that no retry can help', { failures: 9, isFinal: 2 }, 'failure 2', [10]],
  ['never after the caller has left during the wait', { failures: 9, isOver: true }, 'failure 1', [10]],
])('retries %s', async (_, { failures, delays = exponential(10, 25), isFinal, isOver = false }: Plan, outcome, waits) => {
  let attempts = 0;
  let hasWaited = false;
  const wait = vi.fn(async (_milliseconds: number) => {
    hasWaited = true;
  });
  const task = async (): Promise<string> => {
    if (attempts++ < failures) throw new Error(`failure ${attempts}`);
    return 'done';
  };
  const until = (): boolean => attempts === isFinal || (isOver && hasWaited);
  expect(await retry(task, { delays, until, wait }).catch((error: Error) => error.message)).toBe(outcome);
  expect(wait.mock.calls.flat()).toEqual(waits);
});

interface Plan {
  readonly failures: number;
  readonly delays?: Iterable<number>;
  readonly isFinal?: number;
  readonly isOver?: boolean;
}
