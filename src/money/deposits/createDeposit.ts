import type { TradingAccount } from '../../accounts/model/account';
import { namedException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import type { Decimal } from '../../core/decimal';
import { mapErrorToFailure, withMessage } from '../../core/failures';
import { type JsonObject, optional, optionalText, required, requiredEnum } from '../../core/wire/json';
import { accountNumber } from '../model/accountNumber';
import { refusalText } from '../model/paymentFailure';

const accountDepositKycStatuses = ['verificationNotNeeded', 'documentUploadNeeded', 'livenessNeeded', 'lastLivenessFailed'] as const;

/** Checks that are required before the payment page, and its address. */
export interface DepositKycInfo {
  readonly kycStatus: (typeof accountDepositKycStatuses)[number];
  readonly transactionId: string | undefined;
  readonly url: string | undefined;
  /** Whether the payment page, with all that follows it, is made for frames. */
  readonly isFramed: boolean | undefined;
  readonly inspectionId: string | undefined;
  /** Signed by the broker: passed on unchanged. */
  readonly inspectionData: JsonObject | undefined;
}

export interface DepositOrder {
  readonly pspId: number;
  readonly account: TradingAccount;
  readonly paymentAmount: Decimal;
  readonly paymentCurrency: string;
  readonly accountAmount: Decimal;
  readonly accountCurrency: string;
  readonly pspFields: Readonly<Record<string, string>>;
  /** Where the payment page returns to. */
  readonly returnUrl: string;
  readonly language: string;
}

/** The payment service does not accept the user's name. */
const UsernameErrorException = namedException('Username error exception');

const refusals: readonly Refusal[] = [
  {
    status: 400,
    firstEntry: 'full_name_invalid',
    failure: as(
      UsernameErrorException,
      'validation_error_full_name_invalid',
      'Something went wrong. For more information please contact support team.',
    ),
  },
];

function readReply(value: unknown): DepositKycInfo {
  const json = required(value, 'map', 'deposit');
  return {
    kycStatus: requiredEnum(json.kycStatus ?? 0, accountDepositKycStatuses, 'kycStatus'),
    transactionId: optionalText(json.transactionId, 'transactionId'),
    url: optionalText(json.url, 'url'),
    isFramed: optional(json.isFramed, 'bool', 'isFramed'),
    inspectionId: optionalText(json.inspectionId, 'inspectionId'),
    inspectionData: optional(json.inspectionData, 'map', 'inspectionData'),
  };
}

/** Without a response for this long, the user may try again: a deposit too many stays unpaid and does no harm. */
const longestWait = 60_000;

/** Moves no money yet. `signal`: the user has left. */
export const createDeposit = (
  client: Pick<HttpClient, 'send'>,
  order: DepositOrder,
  delivery: Pick<ApiRequest, 'requestId' | 'signal'>,
): Promise<DepositKycInfo> =>
  client
    .send(
      {
        area: 'payments',
        path: 'deposit',
        version: 'v2',
        method: 'POST',
        bearer: 'user',
        giveUpAfter: longestWait,
        refusals,
        ...delivery,
        body: {
          pspId: order.pspId,
          tradingAccountNumber: accountNumber(order.account),
          paymentAmount: order.paymentAmount,
          paymentCurrency: order.paymentCurrency,
          accountAmount: order.accountAmount,
          accountCurrency: order.accountCurrency,
          pspFields: order.pspFields,
          successUrl: order.returnUrl,
          faultUrl: order.returnUrl,
          appId: 2,
          language: order.language,
        },
      },
      readReply,
    )
    .catch((error: unknown) => {
      throw withMessage(mapErrorToFailure(error), refusalText('deposit_refused', error));
    });
