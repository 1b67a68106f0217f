import { EventEmitter } from 'node:events';
import type { Big, BigSource } from 'big.js';
import type { Clock } from '../clock';
import type { Faults } from '../faults';
import type { SandboxSettings } from '../settings';
import type { Trade, TradingAccount } from './accounts';
import type { Candle, Period } from './candles';
import type { MarketEvents } from './events';
import { Feed, type Quote } from './feed';
import { closingPrice, type Figures, figuresOf, marginOf, profitOf } from './figures';
import { MarketHours } from './hours';
import { type Instrument, instruments as usualInstruments } from './instruments';
import { Ledger, type SavedLedger } from './ledger';
import { Nights } from './nights';
import { Orders } from './orders';
import { pack, unpack } from './packed';
import { exchangeRate, type Rate } from './rates';
import { type ChangedAccounts, seedWorld } from './seed';
import { type SavedSessions, Sessions } from './sessions';
import type { Move } from './tape';
import { type Desk, TradeBook } from './tradeBook';
import { Watch } from './watch';

interface Saved extends SavedLedger, SavedSessions {
  readonly seed: number;
  readonly moves: readonly (readonly [string, Move[]])[];
  /** Missing in older states. */
  readonly midnight?: number;
}

/** Instruments and their prices; contains accounts, sessions and orders. */
export class Market implements Desk {
  readonly instruments: readonly Instrument[];
  readonly events = new EventEmitter<MarketEvents>();
  readonly ledger: Ledger;
  readonly sessions: Sessions;
  /** The trading calls of clients. */
  readonly orders: Orders;
  readonly #accounts: ChangedAccounts;
  readonly #settings: SandboxSettings;
  readonly #clock: Clock;
  readonly #faults: Faults;
  readonly #byName: ReadonlyMap<string, Instrument>;
  readonly #byCode: ReadonlyMap<string, Instrument>;
  readonly #feed: Feed;
  readonly #watch: Watch;
  readonly #nights: Nights;
  #timer: NodeJS.Timeout | undefined;

  constructor(settings: SandboxSettings, clock: Clock, faults: Faults, instruments = usualInstruments, accounts: ChangedAccounts = {}) {
    this.instruments = instruments;
    this.#accounts = accounts;
    this.#byName = new Map(instruments.map((instrument) => [instrument.name, instrument]));
    this.#byCode = new Map(instruments.map((instrument) => [instrument.code, instrument]));
    this.#settings = settings;
    this.#clock = clock;
    this.#faults = faults;
    const hours = new MarketHours(settings);
    this.#feed = new Feed(settings.seed, hours);
    this.events.setMaxListeners(0);
    this.ledger = new Ledger(this.events, clock);
    this.sessions = new Sessions(hours, this.events, clock, settings, instruments);
    const book = new TradeBook(this);
    this.orders = new Orders(this, book);
    this.#watch = new Watch(this, book);
    this.#nights = new Nights(this, book);
    this.reset();
  }

  get time(): number {
    return this.#clock.now();
  }

  find(name: string): Instrument | undefined {
    return this.#byName.get(name);
  }

  instrument(name: string): Instrument {
    const instrument = this.#byName.get(name);
    if (!instrument) throw new RangeError(`unknown instrument ${name}`);
    return instrument;
  }

  quote(name: string): Quote {
    return this.#feed.quote(this.instrument(name), this.#now);
  }

  /** The previous quote and yesterday's closing price. */
  before(instrument: Instrument): { before: Quote; previousClose: Big } {
    return { before: this.#feed.quoteBefore(instrument, this.#now), previousClose: this.#feed.previousClose(instrument, this.#now) };
  }

  hasQuotes({ name }: Instrument): boolean {
    return !this.#faults.list().some((fault) => fault.kind === 'quotes-stop' && fault.name === name);
  }

  /** Newest first, including the running candle. Prices are rounded to the instrument's digits. */
  candles(instrument: Instrument, period: Period, limit: number, offset = 0): Candle[] {
    return this.#feed.candles(instrument, period, this.#now, limit, offset);
  }

  /** Takes effect at once; a bid is reached exactly in this second. False = too far away, nothing moved. */
  movePrice(name: string, to: { percent: number } | { bid: BigSource }): boolean {
    return this.#feed.move(this.instrument(name), this.#now, 'bid' in to ? { bid: Number(to.bid) } : to);
  }

  rate(from: string, to: string): Rate {
    return this.#rateAt(from, to, this.#clock.now());
  }

  figures(account: TradingAccount): Figures {
    return figuresOf(
      account,
      (trade) => this.profit(trade),
      (trade) => marginOf(trade, this.instrument(trade.symbol), account.leverage),
    );
  }

  profit(trade: Trade): Big {
    const instrument = this.instrument(trade.symbol);
    const rate = this.rate(instrument.currency, trade.rate.to);
    return profitOf(trade, closingPrice(trade, this.quote(trade.symbol)), instrument, rate).plus(trade.charges ?? 0);
  }

  /** Books the swaps of one night now, for one account or for all. */
  passNight(account?: TradingAccount): void {
    this.#nights.pass(account ? [account] : this.ledger.accounts);
  }

  hiddenFor(account: TradingAccount): number {
    const late = this.#faults.take('order-late', ({ clientId }) => clientId === undefined || clientId === account.clientId);
    return Number(late?.ms ?? 0);
  }

  /** Restores the seed data, optionally with the prices of another seed. */
  reset(seed = this.#settings.seed): void {
    this.#settings.seed = seed;
    this.#watch.forget();
    this.#nights.restart();
    this.sessions.reset();
    this.#feed.reset(seed);
    const sources = {
      accounts: this.#accounts,
      instrument: (code: string) => this.#byCode.get(code) ?? this.instrument(code),
      quoteAt: this.#quoteAt,
      rateAt: this.#rateAt,
      nextId: () => this.ledger.takeId(),
    };
    this.ledger.seed(() => seedWorld(sources, this.#clock.now()));
  }

  /** Returns the whole state as plain JSON. */
  save(): unknown {
    const state: Saved = {
      seed: this.#settings.seed,
      ...this.ledger.save(),
      ...this.sessions.save(),
      moves: [...this.#feed.moves],
      midnight: this.#nights.midnight,
    };
    return pack(state);
  }

  /** Restores a state returned by `save`. */
  load(state: unknown): void {
    const saved = unpack(state) as Saved;
    this.reset(saved.seed);
    this.#nights.midnight = saved.midnight ?? this.#nights.midnight;
    this.ledger.load(saved);
    this.sessions.load(saved);
    for (const [name, moves] of saved.moves) this.#feed.moves.set(name, moves);
  }

  /** Checks the orders once a second. */
  start(): void {
    this.stop();
    this.#timer = setInterval(() => this.tick(), 1000);
  }

  stop(): void {
    clearInterval(this.#timer);
  }

  tick(): void {
    this.#watch.look();
    this.#nights.look();
    this.sessions.announce();
    this.events.emit('second');
  }

  readonly #quoteAt = (instrument: Instrument, time: number): Quote => this.#feed.quote(instrument, Math.floor(time / 1000));

  readonly #rateAt = (from: string, to: string, time: number): Rate =>
    exchangeRate(from, to, (pair) => {
      const instrument = this.#byCode.get(pair);
      return instrument && this.#quoteAt(instrument, time).bid;
    });

  get #now(): number {
    return Math.floor(this.#clock.now() / 1000);
  }
}
