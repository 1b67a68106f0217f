import type { MessageKey } from '../../l10n/texts';
import type { TransactionDetails } from '../model/transaction';
import { type TransactionProgress, transactionProgress } from '../model/transactionProgress';
import { overviewTexts } from './overviewTexts';

interface OverviewStatus {
  /** `ended`: closed without a payment and without an error. */
  readonly look: TransactionProgress | 'ended';
  readonly text: MessageKey;
}

/** `isFresh`: the payment was just made, and the payment service may not have confirmed it to the broker yet. */
export function overviewStatus({ type, status }: Pick<TransactionDetails, 'type' | 'status'>, isFresh: boolean): OverviewStatus {
  if (status === 'cancelled') return { look: 'ended', text: 'transaction_status_name_cancelled' };
  if (status === 'unpaid' && !isFresh) return { look: 'ended', text: 'transaction_status_name_unpaid' };
  const progress = transactionProgress(status);
  return { look: progress, text: overviewTexts(type)[progress] };
}
