import type { MessageKey } from '../../l10n/texts';
import type { TransactionType } from '../model/transaction';
import type { TransactionProgress } from '../model/transactionProgress';
import { transactionTypeNames } from '../model/transactionTypeNames';

interface OverviewTexts extends Readonly<Record<TransactionProgress, MessageKey>> {
  readonly title: MessageKey;
  readonly from: MessageKey;
  readonly to: MessageKey;
  readonly process?: MessageKey;
}

const transactions: { readonly [Type in TransactionType]?: OverviewTexts } = {
  deposit: {
    title: 'transaction_overview_deposit_title',
    succeed: 'transaction_overview_deposit_completed_description',
    failed: 'transaction_overview_deposit_declined_description',
    processing: 'transaction_overview_deposit_request_description',
    from: 'transaction_overview_from_field_deposit',
    to: 'transaction_overview_to_field_deposit',
    process: 'transaction_overview_deposit_process_filed',
  },
  withdraw: {
    title: 'transaction_overview_withdraw_title',
    succeed: 'transaction_overview_withdraw_completed_description',
    failed: 'transaction_overview_withdraw_declined_description',
    processing: 'transaction_overview_withdraw_request_description',
    from: 'transaction_overview_from_field_withdraw',
    to: 'transaction_overview_to_field_withdraw',
    process: 'transaction_overview_withdraw_process_filed',
  },
  transfer: {
    title: 'transaction_overview_transfer_title',
    succeed: 'transaction_overview_transfer_completed_description',
    failed: 'transaction_overview_transfer_declined_description',
    processing: 'transaction_overview_transfer_request_description',
    from: 'transaction_overview_from',
    to: 'transaction_overview_to',
    process: 'transaction_overview_transfer_process_filed',
  },
};

/** Texts for a type of transaction. Bonuses and similar types have no process of their own. */
export const overviewTexts = (type: TransactionType = 'undefined'): OverviewTexts =>
  transactions[type] ?? {
    title: transactionTypeNames[type],
    succeed: 'transaction_status_name_paid',
    failed: 'transaction_status_name_rejected',
    processing: 'transaction_status_name_in_progress',
    from: 'transaction_overview_from',
    to: 'transaction_overview_to',
  };
