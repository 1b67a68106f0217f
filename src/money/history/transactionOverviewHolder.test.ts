import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import type { TransactionDetails, TransactionStatus } from '../model/transaction';
import { TransactionOverviewHolder } from './transactionOverviewHolder';

const details = (status: TransactionStatus, steps = 1) =>
  ({ id: 'tx-1', status, processLog: Array.from({ length: steps }, () => ({})) }) as unknown as TransactionDetails;

function open(kept: TransactionDetails | undefined, answer: () => Promise<TransactionDetails>, isFresh = false) {
  const asked = vi.fn(answer);
  const changes = new Subject<void>();
  const transactions = { keptDetails: async () => kept, details: asked, changes };
  const holder = new TransactionOverviewHolder({ transactionId: 'tx-1', isFresh, transactions, isVisible: () => true, log });
  return { holder, asked, changes };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('shows cached data at once, and keeps them when the broker fails', async () => {
  const { holder } = open(details('csReview'), () => Promise.reject(new Error('No network')));
  await vi.advanceTimersByTimeAsync(0);
  expect(holder.state).toMatchObject({ status: 'data', data: { status: 'csReview' } });
  await holder.add({ type: 'LoadTransactionOverviewEvent', isForced: true });
  expect(holder.state).toMatchObject({ status: 'error', data: { status: 'csReview' } });
  holder.dispose();
});

it('polls a transaction until its final status', async () => {
  const answers = [details('csReview'), details('csApproved', 2), details('paid', 3)];
  const { holder, asked } = open(undefined, async () => answers.shift() ?? details('failed'));
  await vi.advanceTimersByTimeAsync(0);
  expect(holder.state.data?.status).toBe('csReview');
  await vi.advanceTimersByTimeAsync(600_000);
  expect(holder.state.data?.status).toBe('paid');
  expect(asked).toHaveBeenCalledTimes(3);
  holder.dispose();
});

it('polls at once when a status is late, and hides failures of the polling', async () => {
  const answers = [details('csReview'), new Error('No network'), details('paid', 2)];
  const { holder, changes } = open(undefined, async () => {
    const answer = answers.shift();
    if (!answer || answer instanceof Error) throw answer;
    return answer;
  });
  await vi.advanceTimersByTimeAsync(0);
  for (const status of ['csReview', 'paid']) {
    changes.next();
    await vi.advanceTimersByTimeAsync(0);
    expect(holder.state).toMatchObject({ status: 'data', data: { status } });
  }
  holder.dispose();
});

it('keeps polling a new payment when the first request fails', async () => {
  const answers = [new Error('away'), new Error('away'), details('paid')];
  const { holder } = open(
    undefined,
    async () => {
      const answer = answers.shift();
      if (!answer || answer instanceof Error) throw answer;
      return answer;
    },
    true,
  );
  await vi.advanceTimersByTimeAsync(0);
  expect(holder.state).toMatchObject({ status: 'error', data: undefined });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(holder.state).toMatchObject({ status: 'data', data: { status: 'paid' } });
  holder.dispose();
});
