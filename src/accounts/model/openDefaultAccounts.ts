import type { User } from '../../session/model/user';
import type { TradingAccount } from './account';
import type { AccountServerType } from './accountTypeOptions';
import { type AccountOpening, openAccount, requestOffers } from './openAccount';

const tag = 'PrepareDataFetchRequested';

/**
 * Every user has a demo and a live account: opens the missing ones. Resolves with whether any was opened. Failures are only
 * logged.
 */
export async function openDefaultAccounts(opening: AccountOpening, known: readonly TradingAccount[], user: User): Promise<boolean> {
  const missing = (['demo', 'live'] as const).filter((kind) => !known.some(({ isDemo }) => isDemo === (kind === 'demo')));
  if (missing.length === 0) return false;
  const { client, log } = opening;
  if (!user.countryCode) {
    const text = "Could not create default trading account, user's country code is null";
    log.exception(text, text, tag);
    return false;
  }
  const open = async (kind: AccountServerType): Promise<TradingAccount> => {
    const { items } = await requestOffers(client, kind, user);
    const offer = items.find(({ isDefault }) => isDefault) ?? items[0];
    if (!offer) throw new Error('Received empty trading account types list');
    const chosen = { tradingAccountTypeData: offer, balance: offer.allowedBalances[0], leverage: offer.defaultLeverage };
    return openAccount(opening, kind, chosen, user, known);
  };
  const results = await Promise.allSettled(missing.map(open));
  for (const result of results) {
    if (result.status === 'rejected') log.exception('Could not create default account', result.reason, tag);
  }
  return results.some(({ status }) => status === 'fulfilled');
}
