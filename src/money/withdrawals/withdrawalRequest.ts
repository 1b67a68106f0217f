import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { optionalText, required } from '../../core/wire/json';
import type { Payment, PaymentRequest } from '../model/payment';
import { sourceFields } from '../model/paymentLimits';

interface Withdrawal extends Pick<Payment, 'name'> {
  readonly from: TradingAccount;
  readonly destinationKey: string;
  /** In the account's unit. */
  readonly amount: Decimal;
}

/** The answer is the id of the transaction. */
export const withdrawalRequest = ({ name, from, destinationKey, amount }: Withdrawal): PaymentRequest<string> => ({
  payment: {
    name,
    accountId: from.id,
    accountNumbers: [from.number],
    path: 'withdrawal',
    body: { ...sourceFields(from), destinationType: destinationKey, amount: amount.toFixed() },
  },
  read: (json) => required(optionalText(required(json, 'map', 'withdrawal').transactionId, 'transactionId'), 'string', 'transactionId'),
});
