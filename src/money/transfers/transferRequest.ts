import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { optionalText, required } from '../../core/wire/json';
import { accountNumber } from '../model/accountNumber';
import type { Payment, PaymentRequest } from '../model/payment';
import { isAccount, type MoneySource, sourceFields } from '../model/paymentLimits';

interface Transfer extends Pick<Payment, 'name'> {
  readonly from: MoneySource;
  readonly to: TradingAccount;
  /** In the sender's unit. */
  readonly amount: Decimal;
}

interface TransferResult {
  readonly outId: string;
  /** The receiver's record; undefined if the money comes from the e-wallet. */
  readonly inId: string | undefined;
}

export const transferRequest = ({ name, from, to, amount }: Transfer): PaymentRequest<TransferResult> => ({
  payment: {
    name,
    // The e-wallet has no history of its own.
    accountId: (isAccount(from) ? from : to).id,
    accountNumbers: [from, to].filter(isAccount).map(({ number }) => number),
    path: 'transfer',
    body: { ...sourceFields(from), toType: 1, toAccountNumber: accountNumber(to), amount: amount.toFixed() },
  },
  read: (value) => {
    const json = required(value, 'map', 'transfer');
    return {
      outId: required(optionalText(json.transactionOutId, 'transactionOutId'), 'string', 'transactionOutId'),
      inId: optionalText(json.transactionInId, 'transactionInId'),
    };
  },
});
