import { expect, it } from 'vitest';
import type { Store } from '../clients/store';
import { Failure } from './failure';
import { IdempotentCalls } from './idempotentCalls';

it('lets a duplicate wait for the first call, and executes again what failed with a server error', async () => {
  const idempotentCalls = new IdempotentCalls({ state: { outcomes: {} } } as unknown as Store, { now: () => 0 });
  const calls: ((answer: object | Failure) => void)[] = [];
  const send = () =>
    idempotentCalls.once('id', () =>
      new Promise<object | Failure>((resolve) => calls.push(resolve)).then((answer) => {
        if (answer instanceof Failure) throw answer;
        return answer;
      }),
    );
  const failed = Promise.allSettled([send(), send()]);
  calls[0]?.(new Failure(500));
  expect((await failed).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  const done = Promise.all([send(), send()]);
  calls[1]?.({ id: 7 });
  expect(await done).toEqual([{ id: 7 }, { id: 7 }]);
  expect(await send()).toEqual({ id: 7 });
  expect(calls).toHaveLength(2);
});
