import type { TransactionStatus } from './transaction';

export type TransactionProgress = 'processing' | 'failed' | 'succeed';

const failures: ReadonlySet<TransactionStatus> = new Set(['failed', 'rejected', 'cancelled', 'financeRejected']);

/** Only paid transactions count as done. An unknown result counts as in progress. */
export function transactionProgress(status: TransactionStatus | undefined): TransactionProgress {
  if (status === 'paid') return 'succeed';
  return status && failures.has(status) ? 'failed' : 'processing';
}
