import type { Logger } from '../../core/logger';
import type { User } from '../../session/model/user';
import type { TradingAccount } from './account';
import type { AccountServerType } from './accountTypeOptions';
import type { TradingAccountCreationService } from './tradingAccountCreationService';

interface DefaultAccountsSources {
  readonly creation: Pick<TradingAccountCreationService, 'offers' | 'createTradingAccount'>;
  readonly log: Logger;
}

const tag = 'PrepareDataFetchRequested';

/** Everybody has an account to practise with and one for real money: opens what is missing. */
export class DefaultAccounts {
  readonly #sources: DefaultAccountsSources;
  readonly #opening = new Map<AccountServerType, Promise<TradingAccount>>();

  constructor(sources: DefaultAccountsSources) {
    this.#sources = sources;
  }

  /** Resolves with whether any account was opened. A failure is logged: the client then has fewer accounts. */
  async openMissing(accounts: readonly TradingAccount[], user: User): Promise<boolean> {
    const missing = (['demo', 'live'] as const).filter((kind) => !accounts.some(({ isDemo }) => isDemo === (kind === 'demo')));
    if (missing.length === 0) return false;
    const { log } = this.#sources;
    if (!user.countryCode) {
      const text = "Could not create default trading account, user's country code is null";
      log.exception(text, text, tag);
      return false;
    }
    const results = await Promise.allSettled(missing.map((kind) => this.#open(kind, user, accounts)));
    for (const result of results) {
      if (result.status === 'rejected') log.exception('Could not create default account', result.reason, tag);
    }
    return results.some(({ status }) => status === 'fulfilled');
  }

  /** Whoever asks while an account of the kind is being opened gets that one. */
  #open(kind: AccountServerType, user: User, known: readonly TradingAccount[]): Promise<TradingAccount> {
    let opening = this.#opening.get(kind);
    if (!opening) {
      opening = this.#send(kind, user, known).finally(() => this.#opening.delete(kind));
      this.#opening.set(kind, opening);
    }
    return opening;
  }

  async #send(kind: AccountServerType, user: User, known: readonly TradingAccount[]): Promise<TradingAccount> {
    const { creation } = this.#sources;
    const { items } = await creation.offers(kind, user);
    const offer = items.find(({ isDefault }) => isDefault) ?? items[0];
    if (!offer) throw new Error('Received empty trading account types list');
    const chosen = { tradingAccountTypeData: offer, balance: offer.allowedBalances[0], leverage: offer.defaultLeverage };
    return creation.createTradingAccount(kind, chosen, user, known);
  }
}
