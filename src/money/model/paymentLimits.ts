import type { TradingAccount } from '../../accounts/model/account';
import type { HttpClient } from '../../backend/http/httpClient';
import type { Decimal } from '../../core/decimal';
import { optionalBool, optionalText, required } from '../../core/wire/json';
import { optionalCurrencyCode } from '../../core/wire/readCurrencyCode';
import { optionalDecimal } from '../../core/wire/readDecimal';
import type { Wallet } from '../../session/model/wallet';
import { accountNumber } from './accountNumber';

/** The index is the number in requests. */
const kinds = ['deposit', 'withdraw', 'transfer'] as const;

/** Source of the money: a trading account or the e-wallet. */
export type MoneySource = TradingAccount | Wallet;

export const isAccount = (party: object): party is TradingAccount => 'number' in party;

/** Whether money can be moved, and the limits in the sender's unit. */
export interface PaymentLimits {
  readonly isAllowed: boolean;
  /** Reason code of the broker. */
  readonly reason: string | undefined;
  readonly min: Decimal | undefined;
  readonly max: Decimal | undefined;
  readonly currency: string | undefined;
}

interface Parties {
  readonly kind: (typeof kinds)[number];
  readonly from: MoneySource;
  /** Only for transfers. */
  readonly to?: TradingAccount;
}

export const requestLimits = (client: Pick<HttpClient, 'send'>, { kind, from, to }: Parties): Promise<PaymentLimits> =>
  client.send(
    {
      area: 'payments',
      path: 'validate-transaction',
      version: 'v2',
      bearer: 'user',
      query: {
        type: kinds.indexOf(kind),
        ...sourceFields(from),
        toType: to && 1,
        toAccountNumber: to && accountNumber(to),
      },
    },
    readLimits,
  );

/** How requests identify the source. */
export const sourceFields = (from: MoneySource) =>
  isAccount(from) ? ({ fromType: 1, fromAccountNumber: accountNumber(from) } as const) : ({ fromType: 2 } as const);

function readLimits(value: unknown): PaymentLimits {
  const json = required(value, 'map', 'limits');
  return {
    isAllowed: required(optionalBool(json.allowed, 'allowed'), 'bool', 'allowed'),
    reason: optionalText(json.reason, 'reason'),
    min: optionalDecimal(json.minAmount, 'minAmount'),
    max: optionalDecimal(json.maxAmount, 'maxAmount'),
    currency: optionalCurrencyCode(json.currency),
  };
}
