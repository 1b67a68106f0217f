import type { HttpClient } from '../../backend/http/client';
import { optional, required, requiredDecimal, requiredList } from '../../core/json';
import type { Logger } from '../../core/logger';
import type { Analytics } from '../../platform/analytics/analytics';
import type { User } from '../../session/model/user';
import { readAccount, type TradingAccount } from './account';

type Kind = 'demo' | 'live';

interface DefaultAccountsSources {
  readonly client: Pick<HttpClient, 'send'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

const tag = 'PrepareDataFetchRequested';

interface Offer {
  readonly type: number;
  readonly isDefault: boolean;
  readonly leverage: number;
  /** Whole money to begin with; demo accounts only. */
  readonly balance: number | undefined;
}

function readOffer(value: unknown): Offer {
  const json = required(value, 'map', 'offer');
  const [balance] = requiredList(json.allowedBalances ?? [], (item) => requiredDecimal(item, 'allowedBalances'), 'allowedBalances');
  return {
    type: required(json.id ?? json.tradingAccountType, 'int', 'id'),
    isDefault: optional(json.isDefault, 'bool', 'isDefault') ?? false,
    leverage: required(json.defaultLeverage, 'int', 'defaultLeverage'),
    balance: balance?.round(0, 0).toNumber(),
  };
}

/** Everybody has an account to practise with and one for real money: opens what is missing. */
export class DefaultAccounts {
  readonly #sources: DefaultAccountsSources;
  readonly #opening = new Map<Kind, Promise<TradingAccount>>();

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
    const results = await Promise.allSettled(missing.map((kind) => this.#open(kind, user)));
    for (const result of results) {
      if (result.status === 'rejected') log.exception('Could not create default account', result.reason, tag);
    }
    return results.some(({ status }) => status === 'fulfilled');
  }

  /** Whoever asks while an account of the kind is being opened gets that one. */
  #open(kind: Kind, user: User): Promise<TradingAccount> {
    let opening = this.#opening.get(kind);
    if (!opening) {
      opening = this.#send(kind, user).finally(() => this.#opening.delete(kind));
      this.#opening.set(kind, opening);
    }
    return opening;
  }

  async #send(kind: Kind, user: User): Promise<TradingAccount> {
    const { client, analytics } = this.#sources;
    const referralCode = kind === 'live' ? user.defaultReferralCode?.trim() : undefined;
    const offers = await client.send(
      {
        area: 'trading-accounts',
        path: `trading-account-types/available-options/${kind}`,
        query: { defaultReferralCode: referralCode },
        bearer: 'user',
      },
      (json) => requiredList(required(json, 'map', 'options').items, readOffer, 'items'),
    );
    const offer = offers.find(({ isDefault }) => isDefault) ?? offers[0];
    if (!offer) throw new Error('Received empty trading account types list');
    const account = await client.send(
      {
        area: 'trading-accounts',
        path: `items/${kind}`,
        method: 'POST',
        body: {
          tradingAccountType: offer.type,
          leverage: offer.leverage,
          ...(kind === 'demo' && offer.balance !== undefined && { balance: offer.balance }),
          ...(referralCode && { referralCode }),
        },
        bearer: 'user',
      },
      readAccount,
    );
    if (kind === 'demo') analytics.logEvent('demo_acc_created', { accountNumber: account.id });
    else analytics.logEvent('real_acc_created', { accountNumber: account.id, is_first_live_acct: String(!user.hasLiveAccount) });
    return account;
  }
}
