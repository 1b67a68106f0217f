import type { HttpClient } from '../../backend/http/httpClient';
import type { ApiRequest } from '../../backend/http/request';
import type { NamedStore } from '../../backend/storage/namedStores';
import { applicationId } from '../../core/application';
import { optional, optionalList, required, requiredList } from '../../core/wire/json';
import { optionalDecimal } from '../../core/wire/readDecimal';
import type { TradingAccount } from './account';

interface AccountSettings {
  /** Symbol names, newest first. */
  readonly favourites: readonly string[];
  /** Milliseconds between two messages of the trading server. */
  readonly quotePeriod: number | undefined;
  readonly orderPeriod: number | undefined;
}

const path = 'trading-accounts';

export const accountSettingsRequest = ({ number, type }: Pick<TradingAccount, 'number' | 'type'>): ApiRequest => ({
  area: 'trading-accounts',
  path,
  version: 'v1',
  query: { TradingAccount: number, ApplicationId: applicationId, Filter: JSON.stringify({ platform_id: type }) },
  bearer: 'user',
});

/** The broker stores the favourites as a JSON string. Anything else counts as an empty list. */
function readFavourites(value: unknown): readonly string[] {
  if (typeof value !== 'string' || !value.startsWith('{')) return [];
  try {
    return readWatchList(JSON.parse(value));
  } catch {
    // The next change of favourites repairs it.
    return [];
  }
}

function readWatchList(value: unknown): readonly string[] {
  const { symbols } = required(value, 'map', 'favorites');
  return [...new Set(optionalList(symbols, (name) => required(name, 'string', 'favorites'), 'favorites'))];
}

const watchList = (symbols: readonly string[]) => ({
  category: {
    id: 0,
    localization: { key: 'markets_tabs_favorites', defaultValue: 'Favorites', translations: { en: 'Favorites' } },
    symbolCount: symbols.length,
    isWatchList: true,
  },
  symbols,
});

function readPeriod(value: unknown): number | undefined {
  const period = optionalDecimal(value, 'period')?.toNumber();
  return period !== undefined && period >= 1 ? Math.round(period) : undefined;
}

export function readSettings(json: unknown): AccountSettings {
  const settings = optional(required(json, 'map', 'settings').settings, 'map', 'settings') ?? {};
  return {
    favourites: readFavourites(settings.favorites),
    quotePeriod: readPeriod(settings.quote_subscribe_period),
    orderPeriod: readPeriod(settings.order_subscribe_period),
  };
}

/** Settings that the broker keeps per trading account: favourites, and how often it sends prices and orders. */
export class AccountSettingsService {
  readonly #known = new Map<string, Promise<AccountSettings>>();
  readonly #client: Pick<HttpClient, 'send'>;
  readonly #store: Pick<NamedStore, 'read' | 'write'>;

  constructor(client: Pick<HttpClient, 'send'>, store: Pick<NamedStore, 'read' | 'write'>) {
    this.#client = client;
    this.#store = store;
  }

  /** Requested once per account, and again after a failure or with `isForced`. */
  read(account: TradingAccount, isForced = false): Promise<AccountSettings> {
    const known = isForced ? undefined : this.#known.get(account.id);
    if (known) return known;
    const before = this.#known.get(account.id);
    const asked = this.#client.send(accountSettingsRequest(account), readSettings);
    this.#known.set(account.id, asked);
    asked.then(
      ({ favourites }) => this.#keep(account, favourites),
      () => {
        if (this.#known.get(account.id) !== asked) return;
        if (before) this.#known.set(account.id, before);
        else this.#known.delete(account.id);
      },
    );
    return asked;
  }

  /** The stored favourites, for when the broker does not answer. Undefined if there are none. */
  async lastFavourites(account: TradingAccount): Promise<readonly string[] | undefined> {
    const lists = await this.#store.read(account.id, (value) => requiredList(value, readWatchList));
    return lists?.[0];
  }

  /** The list changes only after the broker has accepted it. */
  async saveFavourites(account: TradingAccount, favourites: readonly string[]): Promise<void> {
    const settings = { ...(await this.read(account)), favourites };
    const { quotePeriod, orderPeriod } = settings;
    await this.#client.send(
      {
        area: 'trading-accounts',
        path,
        version: 'v1',
        method: 'POST',
        query: { TradingAccount: account.number, ApplicationId: applicationId },
        body: {
          applicationId,
          tradingAccount: Number(account.number),
          settings: {
            favorites: favourites.length > 0 ? JSON.stringify(watchList(favourites)) : '',
            ...(quotePeriod !== undefined && { quote_subscribe_period: String(quotePeriod) }),
            ...(orderPeriod !== undefined && { order_subscribe_period: String(orderPeriod) }),
          },
        },
        bearer: 'user',
        retries: 1,
      },
      () => undefined,
    );
    this.#known.set(account.id, Promise.resolve(settings));
    this.#keep(account, favourites);
  }

  /** Copy for the next start. A failed write has no other effect. */
  #keep(account: TradingAccount, favourites: readonly string[]): void {
    Promise.resolve(this.#store.write(account.id, [watchList(favourites)])).catch(() => undefined);
  }
}
