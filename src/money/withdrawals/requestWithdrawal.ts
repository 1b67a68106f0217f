import type { TradingAccount } from '../../accounts/model/account';
import type { HttpClient } from '../../backend/http/httpClient';
import type { Decimal } from '../../core/decimal';
import { optionalText, required } from '../../core/wire/json';
import { sourceFields } from '../model/movementLimits';
import { refusedMovement } from '../model/refusedMovement';

interface Withdrawal {
  readonly from: TradingAccount;
  readonly destinationKey: string;
  /** In the account's unit. */
  readonly amount: Decimal;
}

/** Resolves with the id of the movement. Not idempotent: never retried automatically. */
export const requestWithdrawal = (client: Pick<HttpClient, 'send'>, { from, destinationKey, amount }: Withdrawal): Promise<string> =>
  client.send(
    {
      area: 'payments',
      path: 'withdrawal',
      method: 'POST',
      bearer: 'user',
      body: { ...sourceFields(from), destinationType: destinationKey, amount: amount.toFixed() },
      refusals: refusedMovement,
    },
    (json) => required(optionalText(required(json, 'map', 'withdrawal').transactionId, 'transactionId'), 'string', 'transactionId'),
  );
