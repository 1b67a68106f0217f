import type { TradingAccount } from '../../accounts/model/account';
import type { HttpClient } from '../../backend/http/httpClient';
import type { Decimal } from '../../core/decimal';
import { optionalText, required } from '../../core/wire/json';
import { accountNumber } from '../model/accountNumber';
import { type MoneySource, sourceFields } from '../model/movementLimits';
import { refusedMovement } from '../model/refusedMovement';

interface Transfer {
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

/** Not idempotent: never retried automatically. */
export const requestTransfer = (client: Pick<HttpClient, 'send'>, { from, to, amount }: Transfer): Promise<TransferResult> =>
  client.send(
    {
      area: 'payments',
      path: 'transfer',
      method: 'POST',
      bearer: 'user',
      body: { ...sourceFields(from), toType: 1, toAccountNumber: accountNumber(to), amount: amount.toFixed() },
      refusals: refusedMovement,
    },
    (value) => {
      const json = required(value, 'map', 'transfer');
      return {
        outId: required(optionalText(json.transactionOutId, 'transactionOutId'), 'string', 'transactionOutId'),
        inId: optionalText(json.transactionInId, 'transactionInId'),
      };
    },
  );
