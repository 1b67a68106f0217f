import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import { PageMemory } from '../../core/state/pageMemory';
import { silentLog } from '../../testing/silentLog';
import { readCategory, type SymbolCategory } from '../model/symbols/symbol';
import { MarketsHolder } from './marketsHolder';

const symbol = (symbolName: string) => ({ id: 1, symbolName, localization: {}, swapLong: '0', swapShort: '0' });
const category = (id: number, ...names: string[]) => readCategory({ id, localization: {}, symbols: names.map(symbol) });

const hold = (symbols: ConstructorParameters<typeof MarketsHolder>[0]['symbols'], memory: PageMemory) =>
  new MarketsHolder({
    symbols,
    accounts: { active: new BehaviorSubject<TradingAccount | undefined>(undefined) },
    memory,
    log: silentLog,
  });

async function open(favourites: readonly string[], lastId?: number) {
  const symbols = {
    categories: new BehaviorSubject<readonly SymbolCategory[]>([]),
    favourites: new BehaviorSubject<readonly string[]>([]),
    find: (name: string) => symbols.categories.value.flatMap((each) => each.symbols).find((each) => each.name === name),
    load: async () => {
      symbols.favourites.next(favourites);
      symbols.categories.next([category(1), category(2, 'EURUSD')]);
    },
    toggleFavourite: async () => true,
  };
  const memory = new PageMemory();
  memory.marketsCategoryId = lastId;
  const holder = hold(symbols, memory);
  await holder.add({ type: 'LoadMarketsScreenEvent', isForced: false });
  return { holder, symbols, memory };
}

it('starts with the favourites, or without any with the first category that is not empty', async () => {
  expect((await open(['EURUSD'])).holder.state.data).toMatchObject({ selectedId: 0, symbols: [{ name: 'EURUSD' }] });
  expect((await open([])).holder.state.data).toMatchObject({ selectedId: 2 });
  // The category of another account, which this one lacks.
  expect((await open([], 7)).holder.state.data).toMatchObject({ selectedId: 2 });
});

it('keeps the category when favourites are added and removed', async () => {
  const { holder, symbols } = await open([]);
  symbols.favourites.next(['EURUSD']);
  expect(holder.state.data).toMatchObject({ selectedId: 2, favourites: ['EURUSD'] });
  await holder.add({ type: 'SelectMarketsTabEvent', id: 0 });
  symbols.favourites.next([]);
  expect(holder.state.data).toMatchObject({ selectedId: 0, symbols: [] });
});

it('shows its list at once on return', async () => {
  const { symbols, memory } = await open([]);
  expect(hold(symbols, memory).state).toMatchObject({ isLoading: false, data: { selectedId: 2, symbols: [{ name: 'EURUSD' }] } });
});
