import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../../accounts/model/account';
import { AccountSettingsService } from '../../../accounts/model/accountSettingsService';
import type { ApiRequest } from '../../../backend/http/request';
import { delay } from '../../../core/async/delay';
import { memoryStore } from '../../../testing/memoryStore';
import { silentLog } from '../../../testing/silentLog';
import { testAccount } from '../../../testing/testAccount';
import { QuoteBook } from '../quotes/quoteBook';
import { SymbolsService } from './symbolsService';

const account = (id: string) => testAccount({ id, group: `group-${id}` });

const symbol = (id: number, symbolName: string) => ({
  id,
  symbolName,
  localization: {},
  swapLong: '0',
  swapShort: '0',
  digits: 5,
  lastBid: '1.1',
  lastAsk: '1.2',
});
const categories = [{ id: 1, localization: { defaultValue: 'FOREX' }, symbols: [symbol(1, 'EURUSD'), symbol(2, 'GBPUSD')] }];
const favorites = JSON.stringify({ category: { id: 0 }, symbols: ['GBPUSD'] });

function setUp() {
  vi.stubGlobal('requestAnimationFrame', () => 0);
  const posts: { readonly settings: { readonly favorites: string } }[] = [];
  const control = { canSave: true, settings: Promise.resolve(), categories: Promise.resolve(), saving: Promise.resolve() };
  const send = async <T>({ path, method, body }: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    if (method === 'POST') {
      await control.saving;
      if (!control.canSave) throw new Error('Not saved');
      posts.push(body as (typeof posts)[number]);
      return read(undefined);
    }
    await (path === 'categories/search' ? control.categories : control.settings);
    return read(
      path === 'categories/search' ? categories : { settings: { quote_subscribe_period: '250', favorites, ...posts.at(-1)?.settings } },
    );
  };
  const active = new BehaviorSubject<TradingAccount | undefined>(account('1'));
  const quotes = new QuoteBook();
  const updateHours = vi.fn();
  const symbols = new SymbolsService({
    client: { send },
    accounts: { active },
    settings: new AccountSettingsService({ send }, memoryStore()),
    quotes,
    marketStatus: { update: updateHours },
    countryId: () => 826,
    log: silentLog,
  });
  return { symbols, active, quotes, updateHours, posts, control };
}

it('shows a new favourite at once, and saves the whole list with the periods of the account', async () => {
  const { symbols, posts } = setUp();
  await symbols.load();
  const saved = symbols.toggleFavourite('EURUSD');
  expect(symbols.favourites.value).toEqual(['EURUSD', 'GBPUSD']);
  expect(await saved).toBe(true);
  expect(posts).toMatchObject([{ settings: { favorites: expect.stringContaining('["EURUSD","GBPUSD"]'), quote_subscribe_period: '250' } }]);
});

it('keeps favourites that another device has chosen meanwhile', async () => {
  const { symbols, posts } = setUp();
  await symbols.load();
  posts.push({ settings: { favorites: JSON.stringify({ category: { id: 0 }, symbols: ['USDCHF', 'GBPUSD'] }) } });
  await Promise.all([symbols.toggleFavourite('EURUSD'), symbols.toggleFavourite('GBPUSD')]);
  expect(posts.at(-1)?.settings.favorites).toContain('["EURUSD","USDCHF"]');
  expect(symbols.favourites.value).toEqual(['EURUSD', 'USDCHF']);
});

it('shows the instruments before the favourites arrive', async () => {
  vi.useFakeTimers();
  const { symbols, control } = setUp();
  let answer = (): void => undefined;
  control.settings = new Promise((resolve) => {
    answer = resolve;
  });
  const load = symbols.load();
  await vi.advanceTimersByTimeAsync(3_000);
  await load;
  expect([symbols.categories.value.length, symbols.favourites.value]).toEqual([1, []]);
  // Otherwise the page would say that there are none.
  expect(symbols.favouritesFailure.value).toBeDefined();
  answer();
  await vi.advanceTimersByTimeAsync(0);
  expect([symbols.favouritesFailure.value, symbols.favourites.value]).toEqual([undefined, ['GBPUSD']]);
  vi.useRealTimers();
});

it('says that favourites are missing, unless an earlier list is known, and loads them again', async () => {
  const { symbols, control } = setUp();
  control.settings = Promise.reject(new Error('500'));
  control.settings.catch(() => undefined);
  await symbols.load();
  const key = () => symbols.favouritesFailure.value?.l10n.l10NKey;
  expect(key()).toBe('get_watch_lists_market_watch_list_service_exception');
  await symbols.reloadFavourites();
  expect(key()).toBeDefined();
  const failing = control.settings;
  control.settings = Promise.resolve();
  await symbols.reloadFavourites();
  expect([key(), symbols.favourites.value]).toEqual([undefined, ['GBPUSD']]);
  control.settings = failing;
  await symbols.load(true);
  expect([key(), symbols.favourites.value]).toEqual([undefined, ['GBPUSD']]);
});

it('shows late favourites, also when the instruments arrive even later', async () => {
  vi.useFakeTimers();
  const { symbols, control } = setUp();
  control.settings = delay(4_000);
  control.categories = delay(5_000);
  void symbols.load();
  await vi.advanceTimersByTimeAsync(6_000);
  expect(symbols.favourites.value).toEqual(['GBPUSD']);
  vi.useRealTimers();
});

it.each(['before', 'while'])('keeps a favourite chosen %s a full reload', async (time) => {
  const { symbols, control } = setUp();
  await symbols.load();
  const answers: (() => void)[] = [];
  const later = () => new Promise<void>((resolve) => answers.push(resolve));
  control.categories = later();
  if (time === 'before') control.saving = later();
  const early = time === 'before' && symbols.toggleFavourite('EURUSD');
  const refresh = symbols.load(true);
  await new Promise(setImmediate);
  const late = time === 'while' && symbols.toggleFavourite('EURUSD');
  await new Promise(setImmediate);
  for (const answer of answers) answer();
  await Promise.all([refresh, early, late]);
  expect(symbols.favourites.value).toEqual(['EURUSD', 'GBPUSD']);
});

it('removes a favourite that failed to save, and reports it', async () => {
  const { symbols, control, posts } = setUp();
  await symbols.load();
  control.canSave = false;
  await expect(symbols.toggleFavourite('EURUSD')).rejects.toMatchObject({
    l10n: {
      l10NKey: 'add_symbol_to_watch_list_market_watch_list_service_exception',
      args: ['EURUSD'],
      reason: { l10NKey: 'markets_tabs_favorites' },
    },
  });
  expect(symbols.favourites.value).toEqual(['GBPUSD']);
  control.canSave = true;
  await symbols.toggleFavourite('GBPUSD');
  expect(posts).toMatchObject([{ settings: { favorites: '' } }]);
});

it('shows a cached account at once, and never data loaded for another one', async () => {
  const { symbols, active, quotes } = setUp();
  await symbols.load();
  expect(quotes.read('EURUSD')).toMatchObject({ bid: '1.10000', ask: '1.20000' });
  active.next(account('2'));
  const load = symbols.load();
  active.next(account('1'));
  expect(symbols.find('EURUSD')).toBeDefined();
  const shown = symbols.categories.value;
  await load;
  expect(symbols.categories.value).toBe(shown);
});

it('restores the last prices of an account, and ignores cached market hours that have changed since', async () => {
  const { symbols, active, quotes, updateHours } = setUp();
  await symbols.load();
  quotes.write({ symbol: 'EURUSD', bid: '1.30000', ask: '1.40000', time: 1, bidMove: 1, askMove: 1 });
  active.next(account('2'));
  expect(quotes.read('EURUSD')).toBeUndefined();
  await symbols.load();
  updateHours.mockClear();
  active.next(account('1'));
  expect(quotes.read('EURUSD')).toMatchObject({ bid: '1.30000', time: 0 });
  expect(updateHours).not.toHaveBeenCalled();
});

it('loads the instruments of the selected account, whichever page requests them', async () => {
  const { symbols, active } = setUp();
  const load = symbols.load();
  active.next(account('2'));
  await load;
  expect(symbols.find('EURUSD')).toBeDefined();
  active.next(account('3'));
  await vi.waitFor(() => expect(symbols.find('EURUSD')).toBeDefined());
});

it('requests the instruments again after a refresh, those of other accounts when they are selected', async () => {
  const { symbols, active, updateHours } = setUp();
  await symbols.load();
  active.next(account('2'));
  await symbols.load();
  updateHours.mockClear();
  await symbols.refresh();
  expect(updateHours).toHaveBeenCalledTimes(1);
  active.next(account('1'));
  expect(symbols.find('EURUSD')).toBeDefined();
  await vi.waitFor(() => expect(updateHours).toHaveBeenCalledTimes(2));
});
