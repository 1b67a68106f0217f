import type { NamedStore } from '../../backend/storage/namedStores';
import { required, requiredList } from '../../core/wire/json';
import type { User } from '../../session/model/user';
import type { TradingAccount } from './account';
import type { AccountServerType } from './accountTypeOptions';
import { type AccountOpening, openAccount, requestOffers } from './openAccount';

interface DefaultOpening extends AccountOpening {
  readonly store: Pick<NamedStore, 'read' | 'write'>;
}

const tag = 'PrepareDataFetchRequested';
const storeKey = 'openedDefaultAccounts';

/**
 * Every user has a demo and a live account: opens the missing ones, each once per user, because a list that lags behind must not
 * open more at every start. Resolves with whether the list should have more accounts by now. Failures are only logged.
 */
export async function openDefaultAccounts(opening: DefaultOpening, known: readonly TradingAccount[], user: User): Promise<boolean> {
  const isKnown = (kind: AccountServerType): boolean => known.some(({ isDemo }) => isDemo === (kind === 'demo'));
  // The list may lack the accounts of a server that is down.
  const missing = (['demo', 'live'] as const).filter((kind) => !isKnown(kind) && !(kind === 'live' && user.hasLiveAccount));
  if (missing.length === 0) return false;
  const { client, store, log } = opening;
  if (!user.countryCode) {
    const text = "Could not create default trading account, user's country code is null";
    log.exception(text, text, tag);
    return false;
  }
  const entryOf = (kind: AccountServerType): string => `${user.id} ${kind}`;
  const opened = (await store.read(storeKey, (value) => requiredList(value, (item) => required(item, 'string')))) ?? [];
  const open = async (kind: AccountServerType): Promise<string> => {
    if (opened.includes(entryOf(kind))) return entryOf(kind);
    const { items } = await requestOffers(client, kind, user);
    const offer = items.find(({ isDefault }) => isDefault) ?? items[0];
    if (!offer) throw new Error('Received empty trading account types list');
    const chosen = { tradingAccountTypeData: offer, balance: offer.allowedBalances[0], leverage: offer.defaultLeverage };
    await openAccount(opening, kind, chosen, user, known);
    return entryOf(kind);
  };
  const results = await Promise.allSettled(missing.map(open));
  for (const result of results) {
    if (result.status === 'rejected') log.exception('Could not create default account', result.reason, tag);
  }
  const done = results.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []));
  await store.write(storeKey, [...new Set([...opened, ...done])]);
  return done.length > 0;
}
