import type { MessageKey } from '../../l10n/texts';
import type { TransactionType } from './transaction';

export const transactionTypeNames: Readonly<Record<TransactionType, MessageKey>> = {
  all: 'action_all',
  undefined: 'transaction_type_name_undefined',
  deposit: 'transaction_type_name_deposit',
  withdraw: 'transaction_type_name_withdrawal',
  transfer: 'transfer_gateway_title',
  bonus: 'transaction_type_name_bonus',
  rebate: 'transaction_type_name_rebate',
  credit: 'transaction_type_name_credit',
  pamm: 'transaction_type_name_pamm',
};
