import type { TransactionStatus } from './transaction';

export type TransactionProgress = 'processing' | 'failed' | 'succeed';

/** Only money that was paid counts as done: an outcome that nobody knows is still open. */
export function transactionProgress(status: TransactionStatus | undefined): TransactionProgress {
  if (status === 'paid') return 'succeed';
  return status === 'failed' || status === 'rejected' || status === 'cancelled' ? 'failed' : 'processing';
}
