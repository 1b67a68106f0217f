import { isAnswerLost } from '../../backend/http/callOutcome';
import { namedException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import type { Logger } from '../../core/log/logger';
import type { Analytics } from '../../platform/analytics/analytics';
import type { User } from '../../session/model/user';
import { accountTypes, readAccount, type TradingAccount } from './account';
import { accountsRequest, readAccounts } from './accountsService';
import { type AccountServerType, readTypeOptions, type TradingAccountTypeOptions } from './accountTypeOptions';
import type { NewAccountModel } from './newAccountModel';

/** Services for opening an account. */
export interface AccountOpening {
  readonly client: Pick<HttpClient, 'send'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

export type AccountOwner = Pick<User, 'id' | 'countryCode' | 'defaultReferralCode' | 'hasLiveAccount'>;

/** Milliseconds. The user has waited long enough. */
const longestLook = 10_000;

const TradingAccountsException = namedException('TradingAccountsException');

const refusals: readonly Refusal[] = [
  {
    status: 400,
    entry: 'trading_account_count_limit',
    failure: as(
      TradingAccountsException,
      'validation_error_trading_account_count_limit',
      'The maximum number of trading accounts has been reached.',
    ),
  },
  {
    status: 400,
    entry: 'trading_account_type_unavailable',
    failure: as(TradingAccountsException, 'validation_error_trading_account_type_unavailable', 'Trading account type is unavailable.'),
  },
  {
    status: 400,
    failure: as(
      TradingAccountsException,
      'validation_error_trading_account_creation_time_interval_limit',
      'You cannot open a new trading account due to the time interval limit. Please try again in 30 seconds.',
    ),
  },
];

const referralCode = (serverType: AccountServerType, user: AccountOwner): string | undefined =>
  (serverType === 'live' && user.defaultReferralCode?.trim()) || undefined;

/** Available account types in the broker's order. The minimum deposit can depend on the country. */
export const requestOffers = (
  client: Pick<HttpClient, 'send'>,
  serverType: AccountServerType,
  user: AccountOwner,
): Promise<TradingAccountTypeOptions> =>
  client.send(
    {
      area: 'trading-accounts',
      path: `trading-account-types/available-options/${serverType}`,
      query: { defaultReferralCode: referralCode(serverType, user) },
      bearer: 'user',
    },
    readTypeOptions,
  );

/** `known`: accounts that existed before. With a `requestId` the broker opens one account, however often the call is sent. */
export async function openAccount(
  { client, analytics, log }: AccountOpening,
  serverType: AccountServerType,
  { tradingAccountTypeData: { type }, leverage, balance }: NewAccountModel,
  user: AccountOwner,
  known: readonly TradingAccount[],
  delivery: Pick<ApiRequest, 'requestId' | 'signal'> = {},
): Promise<TradingAccount> {
  const request: ApiRequest = {
    area: 'trading-accounts',
    path: `items/${serverType}`,
    method: 'POST',
    body: {
      tradingAccountType: accountTypes.indexOf(type),
      leverage,
      ...(serverType === 'demo' && balance && { balance: balance.toNumber() }),
      referralCode: referralCode(serverType, user),
    },
    bearer: 'user',
    refusals,
    ...delivery,
  };
  const account = await client.send(request, readAccount).catch(async (error: unknown) => {
    if (!isAnswerLost(error)) throw error;
    // The response may be lost although the account was opened: a retry would open a second one.
    const listed = await client.send({ ...accountsRequest, timeLimit: longestLook }, readAccounts).catch(() => []);
    const isOpened = (each: TradingAccount): boolean =>
      each.type === type && each.isDemo === (serverType === 'demo') && !known.some(({ id }) => id === each.id);
    const opened = listed.find(isOpened);
    if (!opened) throw error;
    return opened;
  });
  // The first accounts are opened before analytics knows the user.
  const created = { accountNumber: account.id, userId: user.id };
  if (serverType === 'demo') analytics.logEvent('demo_acc_created', created);
  else {
    const isFirst = !user.hasLiveAccount && known.every(({ isDemo }) => isDemo);
    analytics.logEvent('real_acc_created', { ...created, is_first_live_acct: String(isFirst) });
  }
  log.info(`Opened: ${serverType}, ${type}`, 'AccountsService');
  return account;
}
