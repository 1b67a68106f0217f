import type { HttpClient } from '../../backend/http/httpClient';
import type { ApiRequest } from '../../backend/http/request';
import type { NamedStore } from '../../backend/storage/namedStores';
import { applicationId } from '../../core/application';
import { optional, optionalDecimal, optionalList, required, requiredList } from '../../core/wire/json';
import type { TradingAccount } from './account';

interface AccountSettings {
  /** Names of the favourite instruments, newest first. */
  readonly favourites: readonly string[];
  /** Milliseconds between two pushes of the trading server. */
  readonly quotePeriod: number | undefined;
  readonly orderPeriod: number | undefined;
}

const path = 'trading-accounts';

export const accountSettingsRequest = ({ number, type }: TradingAccount): ApiRequest => ({
  area: 'trading-accounts',
  path,
  version: 'v1',
  query: { TradingAccount: number, ApplicationId: applicationId, Filter: JSON.stringify({ platform_id: type }) },
  bearer: 'user',
});

/** The list of favourites travels as a text that holds JSON; anything else there means that there are none. */
function readFavourites(value: unknown): readonly string[] {
  if (typeof value !== 'string' || !value.startsWith('{')) return [];
  try {
    return readWatchList(JSON.parse(value));
  } catch {
    // The next favourite that is chosen mends it.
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

/** What the broker keeps for each trading account: favourites and how often prices and orders are pushed. */
export class AccountSettingsService {
  readonly #known = new Map<string, Promise<AccountSettings>>();
  readonly #client: Pick<HttpClient, 'send'>;
  readonly #store: Pick<NamedStore, 'read' | 'write'>;

  constructor(client: Pick<HttpClient, 'send'>, store: Pick<NamedStore, 'read' | 'write'>) {
    this.#client = client;
    this.#store = store;
  }

  /** Asks the broker once for each account; again with `isForced` and after a failure. */
  read(account: TradingAccount, isForced = false): Promise<AccountSettings> {
    const known = isForced ? undefined : this.#known.get(account.id);
    if (known) return known;
    const before = this.#known.get(account.id);
    const asked = this.#client.send({ ...accountSettingsRequest(account), refresh: isForced }, readSettings);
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

  /** The favourites as this device last saw them, for when the broker does not answer. */
  async lastFavourites(account: TradingAccount): Promise<readonly string[]> {
    const lists = await this.#store.read(account.id, (value) => requiredList(value, readWatchList));
    return lists?.[0] ?? [];
  }

  /** What is known changes only when the broker has taken the new list. */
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
      },
      () => undefined,
    );
    this.#known.set(account.id, Promise.resolve(settings));
    this.#keep(account, favourites);
  }

  /** A copy for the next start; a full or closed store takes nothing away. */
  #keep(account: TradingAccount, favourites: readonly string[]): void {
    Promise.resolve(this.#store.write(account.id, [watchList(favourites)])).catch(() => undefined);
  }
}
