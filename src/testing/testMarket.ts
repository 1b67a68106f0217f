import { BehaviorSubject, Subject } from 'rxjs';
import { vi } from 'vitest';
import type { ApiRequest } from '../backend/http/request';
import { CandleChartRepository } from '../trading/charts/model/candleChartRepository';
import type { ChartCandle } from '../trading/charts/model/candles';
import { ChartHolder } from '../trading/charts/model/chartHolder';
import type { HubConnection, HubEvent } from '../trading/model/tradingHub';
import { silentLog as silent } from './silentLog';

interface Asked {
  readonly answer: () => void;
  readonly fail: () => void;
}

const historyLength = 200;

/** A different opening price per chart, so that a candle in the wrong chart is noticed. */
const priceOf = (accountId: string, symbol: string, minutes: number): number =>
  [...`${accountId}${symbol}`].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), minutes);

/**
 * A broker that answers when the test says so, with the data from the time of the request. Ten ticks make a minute; the
 * volume of a candle counts them.
 */
export class TestMarket {
  readonly connection = new BehaviorSubject<HubConnection>({ accountId: 'A', state: 'connected' });
  readonly events = new Subject<HubEvent>();
  readonly stored = new Map<string, unknown>();
  readonly requests: string[] = [];
  readonly holders: ChartHolder[] = [];
  pending: Asked[] = [];
  readonly #subscriptions = new Set<{ readonly symbol: string; readonly period: number }>();
  readonly #start = 29_000_000;
  #ticks = this.#start * 10;

  readonly repository = new CandleChartRepository({
    client: { send: this.#send.bind(this) },
    hub: this,
    serverOf: (accountId) => accountId,
    store: {
      read: async (key, read) => (this.stored.has(key) ? read(this.stored.get(key)) : undefined),
      write: async (key, value) => void this.stored.set(key, value),
    },
    userId: () => 'user-1',
    log: silent,
  });

  constructor() {
    this.#setClock();
  }

  async open(accountId = 'A', name = 'EURUSD', id = 1): Promise<ChartHolder> {
    const symbol = { id, name, baseName: name, digits: 5, description: { l10NKey: '', defaultValue: name }, iconUrl: undefined };
    const holder = new ChartHolder({ accountId, symbol, repository: this.repository, log: silent });
    this.holders.push(holder);
    await this.flush();
    return holder;
  }

  subscribeCandles = (symbol: string, period: number): (() => void) => {
    const subscription = { symbol, period };
    this.#subscriptions.add(subscription);
    queueMicrotask(() => this.#sendCandles());
    return () => void this.#subscriptions.delete(subscription);
  };

  async tick(count = 1): Promise<void> {
    for (let i = 0; i < count; i++) {
      this.#ticks++;
      this.#setClock();
      this.#sendCandles();
      await this.flush();
    }
  }

  async disconnect(ticks: number): Promise<void> {
    this.connection.next({ accountId: 'A', state: 'reconnecting' });
    this.#ticks += ticks;
    this.#setClock();
    this.connection.next({ accountId: 'A', state: 'connected' });
    this.#sendCandles();
    await this.flush();
  }

  /** Answers one of the pending requests. */
  async end(index: number, how: 'answer' | 'fail' = 'answer'): Promise<void> {
    const [asked] = this.pending.splice(index, 1);
    asked?.[how]();
    await this.flush();
  }

  /** Lets all pending work finish while the market moves on. */
  async settle(): Promise<void> {
    for (let i = 0; i < 3; i++) {
      while (this.pending.length > 0) await this.end(0);
      await this.tick();
    }
    while (this.pending.length > 0) await this.end(0);
  }

  async flush(): Promise<void> {
    await vi.advanceTimersByTimeAsync(0);
  }

  /** The broker's current candles. */
  candles(accountId: string, symbol: string, minutes: number, count: number): ChartCandle[] {
    const running = Math.floor(this.#ticks / 10 / minutes);
    return Array.from({ length: count }, (_, i) => this.#candle(accountId, symbol, minutes, running - count + 1 + i));
  }

  #candle(accountId: string, symbol: string, minutes: number, index: number): ChartCandle {
    const open = priceOf(accountId, symbol, minutes);
    const volume = Math.min(minutes * 10, this.#ticks - index * minutes * 10 + 1);
    return { timestamp: index * minutes * 60_000, open, high: open, low: open, close: open, volume };
  }

  #sendCandles(): void {
    const accountId = this.connection.value.accountId ?? '';
    for (const { symbol, period } of this.#subscriptions) {
      const hasJustBegun = this.#ticks % (period * 10) === 0;
      const candles = this.candles(accountId, symbol, period, hasJustBegun ? 2 : 1).map(({ timestamp, ...prices }) => ({
        time: new Date(timestamp),
        ...prices,
      }));
      this.events.next({ type: 'candles', accountId, symbol, period, candles });
    }
  }

  #setClock(): void {
    vi.setSystemTime(this.#ticks * 6000);
  }

  #send<T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> {
    const asked = Object.values(request.query ?? {});
    this.requests.push(asked.join(' '));
    const [minutes = 0, limit = 0, offset = 0] = asked.slice(1).map(Number);
    const oldest = Math.floor(this.#start / minutes) - historyLength;
    const page = this.candles(request.serverId ?? '', String(asked[0]), minutes, limit + offset)
      .slice(0, limit)
      .filter(({ timestamp }) => timestamp >= oldest * minutes * 60_000)
      .reverse()
      .map(({ timestamp, ...prices }) => ({ timeStamp: new Date(timestamp).toISOString().slice(0, 19), ...prices }));
    return new Promise((resolve, reject) => {
      this.pending.push({ answer: () => resolve(read(page)), fail: () => reject(new Error('no answer')) });
    });
  }
}
