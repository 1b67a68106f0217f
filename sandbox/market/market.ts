import { EventEmitter } from 'node:events';
import { Big, type BigSource } from 'big.js';
import type { Clock } from '../clock';
import type { Faults } from '../faults';
import { isoTime } from '../isoTime';
import type { SandboxSettings } from '../settings';
import type { AccountType, Trade, TradingAccount } from './accounts';
import type { Candle, Period } from './candles';
import type { MarketEvents } from './events';
import { Feed, type Quote } from './feed';
import { closingPrice, type Figures, figuresOf, marginOf, profitOf } from './figures';
import { type Forced, MarketHours } from './hours';
import { categories, type Instrument, instruments } from './instruments';
import { Orders } from './orders';
import { pack, unpack } from './packed';
import { type Rate, usdRate } from './rates';
import { accountBase, moneyRecord, type SeedMovement, seedWorld } from './seed';
import { type SymbolNow, symbolJson } from './symbolJson';
import type { Move } from './tape';
import { type Desk, TradeBook } from './tradeBook';
import { Watch } from './watch';

const FIRST_SEED_ID = 900_001;
const FIRST_NEW_ID = 900_101;
const FORCED_MINUTES = 5;

export type TradeMode = 0 | 1 | 2;

interface ForcedMarket {
  readonly open?: boolean;
  readonly minutes?: number;
  readonly tradeMode?: TradeMode;
  readonly holiday?: boolean;
}

interface Saved {
  readonly seed: number;
  readonly accounts: readonly TradingAccount[];
  readonly movements: readonly SeedMovement[];
  readonly nextId: number;
  readonly moves: readonly (readonly [string, Move[]])[];
  readonly forced: readonly (readonly [string, Forced[]])[];
  readonly modes: readonly (readonly [string, TradeMode])[];
}

/** Instruments, their prices and the trading accounts. */
export class Market implements Desk {
  readonly instruments = instruments;
  readonly events = new EventEmitter<MarketEvents>();
  readonly #settings: SandboxSettings;
  readonly #clock: Clock;
  readonly #faults: Faults;
  readonly #byName = new Map(instruments.map((instrument) => [instrument.name, instrument]));
  readonly #hours: MarketHours;
  readonly #feed: Feed;
  readonly #modes = new Map<string, TradeMode>();
  /** What clients know about the next opening and closing. */
  readonly #told = new Map<string, { opening: number; closing: number }>();
  #toldAlwaysOpen = false;
  readonly #watch: Watch;
  /** The calls with which a client trades. */
  readonly orders: Orders;
  #accounts: TradingAccount[] = [];
  #movements: readonly SeedMovement[] = [];
  #nextId = FIRST_SEED_ID;
  #timer: NodeJS.Timeout | undefined;

  constructor(settings: SandboxSettings, clock: Clock, faults: Faults) {
    this.#settings = settings;
    this.#clock = clock;
    this.#faults = faults;
    this.#hours = new MarketHours(settings);
    this.#feed = new Feed(settings.seed, this.#hours);
    this.events.setMaxListeners(0);
    const book = new TradeBook(this);
    this.orders = new Orders(this, book);
    this.#watch = new Watch(this, book);
    this.reset();
  }

  get time(): number {
    return this.#clock.now();
  }

  get accounts(): readonly TradingAccount[] {
    return this.#accounts;
  }

  /** Money that had moved before the start, newest first for each account. */
  get seedMovements(): readonly SeedMovement[] {
    return this.#movements;
  }

  find(name: string): Instrument | undefined {
    return this.#byName.get(name);
  }

  quote(name: string): Quote {
    return this.#feed.quote(this.#instrument(name), this.#now);
  }

  /** What one unit of a currency is worth in USD: `times ÷ by`. */
  usdRate(currency: string): Rate {
    return usdRate(currency, (name) => this.quote(name).bid);
  }

  tradeMode({ name }: Instrument): TradeMode {
    return this.#modes.get(name) ?? 2;
  }

  session(instrument: Instrument): 'open' | 'closed' | 'holiday' {
    if (this.#hours.isHoliday(instrument, this.#now)) return 'holiday';
    return this.#hours.isOpen(instrument, this.#now) ? 'open' : 'closed';
  }

  hasQuotes({ name }: Instrument): boolean {
    return !this.#faults.list().some((fault) => fault.kind === 'quotes-stop' && fault.name === name);
  }

  hiddenFor(account: TradingAccount): number {
    const late = this.#faults.take('order-late', ({ clientId }) => clientId === undefined || clientId === account.clientId);
    return Number(late?.ms ?? 0);
  }

  nextHours(instrument: Instrument): { opening: number; closing: number } {
    return this.#hours.next(instrument, this.#now);
  }

  symbolJson(instrument: Instrument, leverage: number, origin: string): object {
    const now = this.#now;
    const quote = this.#feed.quote(instrument, now);
    const perLot = { price: quote.bid, lots: new Big(1), rate: this.usdRate(instrument.currency) };
    const present: SymbolNow = {
      quote,
      before: this.#feed.quoteBefore(instrument, now),
      previousClose: this.#feed.previousClose(instrument, now),
      marginPerLot: marginOf(perLot, instrument, leverage),
      tradeMode: this.tradeMode(instrument),
      hours: this.nextHours(instrument),
    };
    return symbolJson(instrument, present, origin);
  }

  categoriesJson(leverage: number, origin: string): object[] {
    return categories.map(({ id, name, title }) => {
      const symbols = instruments.filter(({ category }) => category.id === id).map((each) => this.symbolJson(each, leverage, origin));
      const localization = { key: `symbols_symbol_category_${name}`, defaultValue: title, translations: { en: title } };
      return { id, localization, symbolCount: symbols.length, symbols };
    });
  }

  /** Newest first, the running candle included. Prices are rounded to the instrument's digits. */
  candles(instrument: Instrument, period: Period, limit: number, offset = 0): Candle[] {
    return this.#feed.candles(instrument, period, this.#now, limit, offset);
  }

  history(name: string, period: Period, limit: number, offset: number): object[] {
    const instrument = this.#instrument(name);
    const price = (value: number) => value.toFixed(instrument.digits);
    return this.candles(instrument, period, limit, offset).map(({ start, o, h, l, c, volume }) => ({
      timeStamp: isoTime(start * 1000).slice(0, -1),
      open: price(o),
      high: price(h),
      low: price(l),
      close: price(c),
      volume,
    }));
  }

  accountsOf(clientId: string): TradingAccount[] {
    return this.#accounts.filter((account) => account.clientId === clientId);
  }

  account(idOrNumber: string): TradingAccount | undefined {
    return this.#accounts.find(({ id, number }) => id === idOrNumber || number === idOrNumber);
  }

  openAccount(given: { clientId: string; live: boolean; type: AccountType; leverage: number; balance: BigSource }): TradingAccount {
    const { clientId, live, type, leverage } = given;
    const count = this.#accounts.filter((account) => account.live === live && Number(account.id) > (live ? 1100 : 2100)).length;
    const id = String((live ? 1101 : 2101) + count);
    const number = String((live ? 500_101 : 700_101) + count);
    const account = accountBase({ id, number, clientId, live, type, leverage });
    this.#accounts.push(account);
    const balance = new Big(given.balance);
    if (!balance.eq(0)) this.book(account, balance, 'deposit');
    return account;
  }

  figures(account: TradingAccount): Figures {
    return figuresOf(
      account,
      (trade) => this.profit(trade),
      (trade) => marginOf(trade, this.#instrument(trade.symbol), account.leverage),
    );
  }

  /** What an open trade would bring now. */
  profit(trade: Trade): Big {
    const instrument = this.#instrument(trade.symbol);
    return profitOf(trade, closingPrice(trade, this.quote(trade.symbol)), instrument, this.usdRate(instrument.currency));
  }

  /** Money in, or out when negative. */
  book(account: TradingAccount, amount: Big, comment: string): void {
    const record = moneyRecord(this.takeId(), amount, comment, this.#clock.now());
    account.balance = account.balance.plus(amount);
    account.ended = [...account.ended, record];
    this.events.emit('records', account, 'BalanceUpdated', [record]);
  }

  update(
    account: TradingAccount,
    change: Partial<Pick<TradingAccount, 'enabled' | 'readOnly' | 'isArchived' | 'balance' | 'leverage'>>,
  ): void {
    const { balance, ...rest } = change;
    Object.assign(account, rest);
    if (balance && !balance.eq(account.balance)) this.book(account, balance.minus(account.balance), 'correction');
    if (rest.leverage !== undefined) this.events.emit('figures', account);
    this.events.emit('account', account);
  }

  forceMarket(name: string, { open, minutes = FORCED_MINUTES, tradeMode, holiday }: ForcedMarket): void {
    const instrument = this.#instrument(name);
    const now = this.#now;
    if (tradeMode !== undefined) this.#modes.set(name, tradeMode);
    if (holiday === false && this.#hours.isHoliday(instrument, now)) this.#hours.force(instrument, now);
    if (open !== undefined) this.#hours.force(instrument, now, { open, holiday: false, to: now + Math.round(minutes * 60) });
    if (holiday) this.#hours.force(instrument, now, { open: false, holiday: true });
    this.#told.set(name, this.nextHours(instrument));
    this.events.emit('hours', [instrument]);
  }

  /** From now on; a bid is reached exactly in this second. False = too far, nothing was moved. */
  movePrice(name: string, to: { percent: number } | { bid: BigSource }): boolean {
    return this.#feed.move(this.#instrument(name), this.#now, 'bid' in to ? { bid: Number(to.bid) } : to);
  }

  takeId(): number {
    return this.#nextId++;
  }

  /** Seed data again, with the prices of another seed if one is given. */
  reset(seed = this.#settings.seed): void {
    this.#settings.seed = seed;
    this.#watch.forget();
    this.#told.clear();
    this.#modes.clear();
    this.#hours.forced.clear();
    this.#feed.reset(seed);
    this.#nextId = FIRST_SEED_ID;
    const quoteAt = (instrument: Instrument, time: number) => this.#feed.quote(instrument, Math.floor(time / 1000));
    const world = seedWorld(
      {
        instrument: (name) => this.#instrument(name),
        quoteAt,
        rateAt: (currency, time) => usdRate(currency, (name) => quoteAt(this.#instrument(name), time).bid),
        nextId: () => this.takeId(),
      },
      this.#clock.now(),
    );
    this.#accounts = world.accounts;
    this.#movements = world.movements;
    this.#nextId = FIRST_NEW_ID;
  }

  /** Everything that would be lost with the process, as plain JSON. */
  save(): unknown {
    const state: Saved = {
      seed: this.#settings.seed,
      accounts: this.#accounts,
      movements: this.#movements,
      nextId: this.#nextId,
      moves: [...this.#feed.moves],
      forced: [...this.#hours.forced],
      modes: [...this.#modes],
    };
    return pack(state);
  }

  /** Takes what `save` gave. */
  load(state: unknown): void {
    const saved = unpack(state) as Saved;
    this.reset(saved.seed);
    this.#accounts = [...saved.accounts];
    this.#movements = saved.movements;
    this.#nextId = saved.nextId;
    for (const [name, moves] of saved.moves) this.#feed.moves.set(name, moves);
    for (const [name, forced] of saved.forced) this.#hours.forced.set(name, forced);
    for (const [name, mode] of saved.modes) this.#modes.set(name, mode);
  }

  /** Looks after the orders once a second. */
  start(): void {
    this.stop();
    this.#timer = setInterval(() => this.tick(), 1000);
  }

  stop(): void {
    clearInterval(this.#timer);
  }

  tick(): void {
    this.#watch.look();
    this.#announceHours();
    this.events.emit('second');
  }

  /** Tells of markets that opened or closed, whether by the clock or because the settings changed. */
  #announceHours(): void {
    const { alwaysOpen } = this.#settings;
    const isNewRule = alwaysOpen !== this.#toldAlwaysOpen;
    this.#toldAlwaysOpen = alwaysOpen;
    const changed = instruments.filter((instrument) => {
      const told = this.#told.get(instrument.name);
      if (told && !isNewRule && Math.min(told.opening, told.closing) > this.#now) return false;
      const next = this.nextHours(instrument);
      this.#told.set(instrument.name, next);
      return told !== undefined && (told.opening !== next.opening || told.closing !== next.closing);
    });
    if (changed.length > 0) this.events.emit('hours', changed);
  }

  get #now(): number {
    return Math.floor(this.#clock.now() / 1000);
  }

  #instrument(name: string): Instrument {
    const instrument = this.#byName.get(name);
    if (!instrument) throw new RangeError(`unknown instrument ${name}`);
    return instrument;
  }
}
