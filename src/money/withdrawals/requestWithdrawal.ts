import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { optionalText, required } from '../../core/wire/json';
import type { MoneySender } from '../model/moneySender';
import type { Payment } from '../model/payment';
import { sourceFields } from '../model/paymentLimits';

interface Withdrawal extends Pick<Payment, 'name'> {
  readonly from: TradingAccount;
  readonly destinationKey: string;
  /** In the account's unit. */
  readonly amount: Decimal;
}

/** Resolves with the id of the transaction. */
export const requestWithdrawal = (
  sender: Pick<MoneySender, 'send'>,
  { name, from, destinationKey, amount }: Withdrawal,
  signal: AbortSignal,
): Promise<string> =>
  sender.send(
    {
      type: 'withdraw',
      name,
      accountId: from.id,
      accountNumbers: [from.number],
      path: 'withdrawal',
      body: { ...sourceFields(from), destinationType: destinationKey, amount: amount.toFixed() },
    },
    {
      read: (json) => required(optionalText(required(json, 'map', 'withdrawal').transactionId, 'transactionId'), 'string', 'transactionId'),
      signal,
    },
  );
