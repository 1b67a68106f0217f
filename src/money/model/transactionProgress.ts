import type { TransactionStatus } from './transaction';

export type TransactionProgress = 'processing' | 'failed' | 'succeed';

const failures: ReadonlySet<TransactionStatus> = new Set(['failed', 'rejected', 'cancelled']);

/** Only paid transactions count as done. Unknown results count as in progress, like what only the finance department rejected. */
export function transactionProgress(status: TransactionStatus | undefined): TransactionProgress {
  if (status === 'paid') return 'succeed';
  return status && failures.has(status) ? 'failed' : 'processing';
}
