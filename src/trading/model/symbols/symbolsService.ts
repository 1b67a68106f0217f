import { BehaviorSubject, type Subscription } from 'rxjs';
import type { TradingAccount } from '../../../accounts/model/account';
import type { AccountSettingsService } from '../../../accounts/model/accountSettingsService';
import type { AccountsService } from '../../../accounts/model/accountsService';
import type { HttpClient } from '../../../backend/http/httpClient';
import type { ApiRequest } from '../../../backend/http/request';
import { dedupe } from '../../../core/async/dedupe';
import { Sequencer } from '../../../core/async/sequencer';
import { withTimeout } from '../../../core/async/withTimeout';
import type { Decimal } from '../../../core/decimal';
import { AppException } from '../../../core/failures';
import type { Logger } from '../../../core/log/logger';
import { CustomState } from '../../../core/state/customState';
import { loggedTask } from '../../../core/state/loggedTask';
import type { Query } from '../../../core/state/useQuery';
import { readableList } from '../../../core/wire/json';
import type { Quote, QuoteBook } from '../quotes/quoteBook';
import { conversionsTo } from './conversion';
import type { MarketStatus } from './marketStatus';
import { readCategory, type SymbolCategory, type TradingSymbol } from './symbol';

interface Known {
  readonly categories: readonly SymbolCategory[];
  readonly byName: ReadonlyMap<string, TradingSymbol>;
  favourites: readonly string[];
}

interface SymbolsSources {
  readonly client: Pick<HttpClient, 'send'>;
  readonly accounts: Pick<AccountsService, 'active'>;
  readonly settings: Pick<AccountSettingsService, 'read' | 'lastFavourites' | 'saveFavourites'>;
  readonly quotes: QuoteBook;
  readonly marketStatus: Pick<MarketStatus, 'update'>;
  /** The user's country. The broker's range depends on it. */
  readonly countryId: () => number | undefined | Promise<number | undefined>;
  readonly log: Logger;
}

class FavouriteFailure extends AppException {
  override readonly name = 'FavouriteFailure';
  constructor(symbol: string, isAdded: boolean, cause: unknown) {
    const list = 'Favorites';
    super({
      message: {
        l10NKey: `${isAdded ? 'add_symbol_to' : 'remove_symbol_from'}_watch_list_market_watch_list_service_exception`,
        defaultValue: `An error occurred while ${isAdded ? `adding ${symbol} to` : `deleting ${symbol} from`} ${list} watchlist.`,
        args: [symbol],
        reason: { l10NKey: 'markets_tabs_favorites', defaultValue: list },
      },
      cause,
    });
  }
}

class FavouritesMissingFailure extends AppException {
  override readonly name = 'FavouritesMissingFailure';
  override readonly isTransient = true;
  constructor(cause: unknown) {
    const defaultValue = 'An error occurred while getting watchlists for the selected trading account.';
    super({ message: { l10NKey: 'get_watch_lists_market_watch_list_service_exception', defaultValue }, cause });
  }
}

/** The available instruments depend on the user's country. */
export const instrumentsRequest = (
  { serverId, group, type }: Pick<TradingAccount, 'serverId' | 'group' | 'type'>,
  countryId: number,
): ApiRequest => ({
  area: 'symbols',
  serverId,
  path: 'categories/search',
  query: { Country: countryId, UserGroup: group, PlatformId: type },
  bearer: 'user',
});

/** Adds the way to the account's currency, which depends on the whole list. */
function withConversions(categories: readonly SymbolCategory[], { currency }: TradingAccount): readonly SymbolCategory[] {
  const conversionOf = conversionsTo(
    currency,
    categories.flatMap(({ symbols }) => symbols),
  );
  return categories.map((category) => ({
    ...category,
    symbols: category.symbols.map((symbol) => ({ ...symbol, conversion: conversionOf(symbol.currency) })),
  }));
}

const favouritesTimeout = 3_000;
const none: Known = { categories: [], byName: new Map(), favourites: [] };
const signOf = (change: Decimal | undefined): -1 | 0 | 1 => (!change || change.eq(0) ? 0 : change.gt(0) ? 1 : -1);

/** Instruments of the active account, cached per account. */
export class SymbolsService {
  readonly categories = new BehaviorSubject<readonly SymbolCategory[]>([]);
  /** The same for `useQuery`. */
  readonly list: Query<readonly SymbolCategory[]> = {
    states: new BehaviorSubject(CustomState.initial<readonly SymbolCategory[]>({ isLoading: true })),
    load: () => this.#loadList(),
  };
  /** Symbol names, newest first. */
  readonly favourites = new BehaviorSubject<readonly string[]>([]);
  /** Why the favourites of the active account are unknown. */
  readonly favouritesFailure = new BehaviorSubject<AppException | undefined>(undefined);

  readonly #known = new Map<string, Known>();
  readonly #lastQuotes = new Map<string | undefined, readonly Quote[]>();
  readonly #sources: SymbolsSources;
  readonly #selection: Subscription;
  /** A page has asked for instruments. */
  #isWanted = false;
  #accountId: string | undefined;
  readonly #saves = new Sequencer();
  /** Accounts whose favourites could not be loaded. */
  readonly #failures = new Map<string, AppException>();
  /** Accounts whose instruments are from before the last refresh. */
  #outdated = new Set<string>();
  /** Toggled favourites whose save has not started. */
  #unsaved = 0;

  constructor(sources: SymbolsSources) {
    this.#sources = sources;
    this.#selection = sources.accounts.active.subscribe((account) => {
      if (account?.id === this.#accountId) return;
      const last = sources.quotes.replace(this.#lastQuotes.get(account?.id) ?? []);
      this.#lastQuotes.set(this.#accountId, last);
      this.#accountId = account?.id;
      this.#publish();
      // Needed on every page, wherever the account was selected.
      if (this.#isWanted)
        this.load().catch((error: unknown) => sources.log.exception('Instruments cannot be loaded', error, 'SymbolsService'));
    });
  }

  find = (name: string): TradingSymbol | undefined => this.#current.byName.get(name);

  /** Loads instruments and favourites unless they are cached; `isForced` reloads them. */
  async load(isForced = false): Promise<void> {
    const account = this.#sources.accounts.active.value;
    this.#isWanted = true;
    const isCurrent = account && this.#known.has(account.id) && !this.#outdated.has(account.id);
    if (!account || (isCurrent && !isForced)) return;
    await this.#load(account, isForced || this.#outdated.has(account.id));
    // The account was changed during the request: loads the instruments of the new one.
    if (account.id !== this.#accountId) await this.load();
  }

  /** Loads everything again that the broker may have changed: at once for the active account, for others when they are selected. */
  async refresh(): Promise<void> {
    this.#outdated = new Set(this.#known.keys());
    if (this.#isWanted) await this.load();
  }

  /** For a `favouritesFailure`, which stays if this fails as well. */
  async reloadFavourites(): Promise<void> {
    const account = this.#sources.accounts.active.value;
    if (account) this.#setFavourites(account.id, await this.#loadFavourites(account, true));
  }

  /** Applied optimistically and rolled back if the broker refuses; then it rejects. Resolves with whether it is a favourite now. */
  toggleFavourite(name: string): Promise<boolean> {
    const account = this.#sources.accounts.active.value;
    const known = account && this.#known.get(account.id);
    if (!account || !known) return Promise.resolve(false);
    const isAdded = !known.favourites.includes(name);
    // New favourites come first. After a failed removal the instrument returns to its position.
    const place = Math.max(0, known.favourites.indexOf(name));
    const toggled = (names: readonly string[], isWanted: boolean): readonly string[] => {
      const others = names.filter((each) => each !== name);
      return isWanted ? [...others.slice(0, place), name, ...others.slice(place)] : others;
    };
    const { settings } = this.#sources;
    this.#setFavourites(account.id, toggled(known.favourites, isAdded));
    this.#unsaved++;
    // In sequence: each save contains the changes before it.
    return this.#saves.run(async () => {
      this.#unsaved--;
      try {
        // Not from the cache: other devices change the same list.
        const { favourites } = await settings.read(account, true);
        this.#setFailure(account.id, undefined);
        const merged = favourites.includes(name) === isAdded ? favourites : toggled(favourites, isAdded);
        if (merged !== favourites) await settings.saveFavourites(account, merged);
        // The next toggle in the queue is already on screen, and brings its own list.
        if (this.#unsaved === 0) this.#setFavourites(account.id, merged);
        return isAdded;
      } catch (error) {
        this.#setFavourites(account.id, toggled(this.#known.get(account.id)?.favourites ?? [], !isAdded));
        throw new FavouriteFailure(name, isAdded, error);
      }
    });
  }

  dispose(): void {
    this.#selection.unsubscribe();
    this.categories.complete();
    this.list.states.complete();
    this.favourites.complete();
    this.favouritesFailure.complete();
  }

  async #loadList(): Promise<void> {
    const { states } = this.list;
    if (states.value.error !== undefined) states.next(states.value.copyWith({ isLoading: true }));
    try {
      await loggedTask({ log: this.#sources.log, tag: 'InstrumentHolder', event: 'LoadTerminalEvent' }, () => this.load());
    } catch (error) {
      if (!states.value.data) states.next(states.value.copyWith({ isLoading: false, error }));
    }
  }

  get #current(): Known {
    return (this.#accountId !== undefined && this.#known.get(this.#accountId)) || none;
  }

  readonly #load = dedupe(
    async (account: TradingAccount, isForced: boolean): Promise<void> => {
      const favouritesOf = () => this.#known.get(account.id)?.favourites;
      const before = favouritesOf();
      const [categories, read] = await Promise.all([this.#loadCategories(account), this.#loadFavourites(account, isForced)]);
      const now = favouritesOf();
      // Changed during the request, so newer than the response.
      const favourites = now && now !== before ? now : read;
      const byName = new Map(categories.flatMap(({ symbols }) => symbols.map((symbol) => [symbol.name, symbol] as const)));
      this.#known.set(account.id, { categories, byName, favourites });
      this.#outdated.delete(account.id);
      if (account.id !== this.#accountId) return;
      // Only the new list: for older ones the trading server has sent newer hours.
      this.#sources.marketStatus.update([...byName.values()]);
      this.#publish();
    },
    ({ id }) => id,
  );

  async #loadCategories(account: TradingAccount): Promise<readonly SymbolCategory[]> {
    const country = await this.#sources.countryId();
    if (country === undefined) return [];
    const listed = await this.#sources.client.send(instrumentsRequest(account, country), (json) =>
      readableList(json, readCategory, 'categories'),
    );
    return withConversions(listed, account);
  }

  /** Favourites are optional: after a timeout the markets appear without them. */
  async #loadFavourites(account: TradingAccount, isForced: boolean): Promise<readonly string[]> {
    // During a save the broker may still return the old list.
    const answer = this.#saves.settled.then(() => this.#sources.settings.read(account, isForced));
    const stored = this.#sources.settings.lastFavourites(account).catch(() => undefined);
    const known = this.#known.get(account.id)?.favourites ?? stored;
    try {
      const late = () => new Error('Favourites are late');
      const { favourites } = await withTimeout(favouritesTimeout, () => answer, late);
      this.#setFailure(account.id, undefined);
      return favourites;
    } catch (error) {
      this.#sources.log.exception('Favourites cannot be read', error, 'SymbolsService');
      const last = await known;
      // Nobody knows yet whether there are any.
      if (!last) this.#setFailure(account.id, new FavouritesMissingFailure(error));
      answer.then(() => this.#takeLate(account)).catch(() => undefined);
      return last ?? [];
    }
  }

  /** Waits for the instruments and for pending changes, which the response then includes. */
  async #takeLate(account: TradingAccount): Promise<void> {
    if (!this.#known.has(account.id)) await this.#load(account, false);
    await this.#saves.settled;
    this.#setFavourites(account.id, (await this.#sources.settings.read(account)).favourites);
    this.#setFailure(account.id, undefined);
  }

  #publish(): void {
    const { categories, byName, favourites } = this.#current;
    for (const symbol of byName.values()) this.#seedQuote(symbol);
    this.favourites.next(favourites);
    this.favouritesFailure.next(this.#accountId === undefined ? undefined : this.#failures.get(this.#accountId));
    this.categories.next(categories);
    const isKnown = this.#current !== none;
    this.list.states.next(this.list.states.value.copyWith({ isLoading: !isKnown, data: isKnown ? categories : undefined }));
  }

  /** Prices of the list are used until the first live ones arrive. */
  #seedQuote({ name, digits, lastBid, lastAsk, lastBidChange, lastAskChange }: TradingSymbol): void {
    if (!lastBid?.gt(0) || !lastAsk?.gt(0) || this.#sources.quotes.read(name)) return;
    this.#sources.quotes.write({
      symbol: name,
      bid: lastBid.toFixed(digits),
      ask: lastAsk.toFixed(digits),
      time: 0,
      bidMove: signOf(lastBidChange),
      askMove: signOf(lastAskChange),
    });
  }

  #setFailure(accountId: string, failure: AppException | undefined): void {
    if (failure) this.#failures.set(accountId, failure);
    else this.#failures.delete(accountId);
    if (accountId === this.#accountId) this.favouritesFailure.next(failure);
  }

  #setFavourites(accountId: string, favourites: readonly string[]): void {
    const known = this.#known.get(accountId);
    if (known) known.favourites = favourites;
    if (accountId === this.#accountId) this.favourites.next(favourites);
  }
}
