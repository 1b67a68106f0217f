import type { TransactionStatus } from './transaction';

export type TransactionProgress = 'processing' | 'failed' | 'succeed';

/** Only paid movements count as done. An unknown result counts as in progress. */
export function transactionProgress(status: TransactionStatus | undefined): TransactionProgress {
  if (status === 'paid') return 'succeed';
  return status === 'failed' || status === 'rejected' || status === 'cancelled' ? 'failed' : 'processing';
}
