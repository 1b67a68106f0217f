import { combineLatest } from 'rxjs';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { L10NMessage } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { PageMemory } from '../../core/state/pageMemory';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { TradingSymbol } from '../model/symbols/symbol';
import type { SymbolsService } from '../model/symbols/symbolsService';

type MarketsEvent =
  | { readonly type: 'LoadMarketsScreenEvent'; readonly isForced: boolean }
  | { readonly type: 'SelectMarketsTabEvent'; readonly id: number }
  | { readonly type: 'ToggleFavoriteQuoteItemEvent'; readonly symbol: string }
  | { readonly type: 'MarketsChangedEvent' };

export const favouritesId = 0;
const favouritesTitle: L10NMessage = { l10NKey: 'markets_tabs_favorites', defaultValue: 'Favorites' };

interface MarketsTab {
  readonly id: number;
  readonly title: L10NMessage;
}

export interface MarketsData {
  readonly tabs: readonly MarketsTab[];
  readonly selectedId: number;
  readonly symbols: readonly TradingSymbol[];
  readonly favourites: readonly string[];
}

type Symbols = Pick<SymbolsService, 'categories' | 'favourites' | 'find' | 'load' | 'toggleFavourite'>;

interface Services {
  readonly symbols: Symbols;
  readonly accounts: Pick<AccountsService, 'active'>;
  readonly memory: Pick<PageMemory, 'marketsCategoryId'>;
  readonly log: Logger;
}

/** Instruments of the active account by category, favourites first. */
export class MarketsHolder extends StateHolder<MarketsEvent, MarketsData, Services> {
  protected readonly name = 'MarketsHolder';
  #accountId: string | undefined;

  constructor(services: Services) {
    super(services, { isLoading: true });
    const { symbols, accounts } = services;
    // Shows cached instruments at once, so that users who return find the list as they left it.
    this.#choose();
    const data = this.#data();
    if (data) this.change({ data, isLoading: false });
    this.follow(combineLatest([symbols.categories, symbols.favourites]), () => ({ type: 'MarketsChangedEvent' }));
    this.follow(accounts.active, (account) => {
      this.#accountId = account?.id;
      return { type: 'LoadMarketsScreenEvent', isForced: false };
    });
  }

  protected readonly handlers: Handlers<MarketsEvent> = {
    LoadMarketsScreenEvent: async ({ isForced }) => {
      const accountId = this.#accountId;
      if (this.services.symbols.categories.value.length === 0) this.change({ isLoading: true, data: undefined });
      await this.services.symbols.load(isForced);
      // Another account has become active, and its own load continues.
      if (accountId !== this.#accountId) return;
      this.#choose();
      this.change({ isLoading: false, data: this.#data() });
    },

    SelectMarketsTabEvent: ({ id }) => {
      this.services.memory.marketsCategoryId = id;
      this.change({ data: this.#data() });
    },

    ToggleFavoriteQuoteItemEvent: async ({ symbol }) => {
      await this.services.symbols.toggleFavourite(symbol);
    },

    MarketsChangedEvent: () => {
      if (this.#remembered === undefined) this.#choose();
      const data = this.#data();
      if (data) this.change({ data, isLoading: false });
    },
  };

  #data(): MarketsData | undefined {
    const categories = this.services.symbols.categories.value;
    if (categories.length === 0) return undefined;
    const favourites = this.services.symbols.favourites.value;
    const selected = categories.find(({ id }) => id === this.services.memory.marketsCategoryId);
    return {
      tabs: [{ id: favouritesId, title: favouritesTitle }, ...categories],
      selectedId: selected?.id ?? favouritesId,
      symbols: selected?.symbols ?? favourites.flatMap((name) => this.services.symbols.find(name) ?? []),
      favourites,
    };
  }

  /** The last tab that the user has seen, if this account has it. */
  get #remembered(): number | undefined {
    const { marketsCategoryId: last } = this.services.memory;
    return last === favouritesId || this.services.symbols.categories.value.some(({ id }) => id === last) ? last : undefined;
  }

  /** Without favourites, starts with the first category that has instruments. */
  #choose(): void {
    const categories = this.services.symbols.categories.value;
    if (categories.length === 0) return;
    const last = this.#remembered ?? favouritesId;
    const isEmpty = last === favouritesId && this.services.symbols.favourites.value.length === 0;
    this.services.memory.marketsCategoryId = (isEmpty && categories.find(({ symbols }) => symbols.length > 0)?.id) || last;
  }
}
