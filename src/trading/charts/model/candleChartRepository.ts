import { distinctUntilChanged, filter, map, Observable, skip } from 'rxjs';
import type { HttpClient } from '../../../backend/http/httpClient';
import type { NamedStore } from '../../../backend/storage/namedStores';
import type { Logger } from '../../../core/log/logger';
import { readableList } from '../../../core/wire/json';
import type { TradingSymbol } from '../../model/symbols/symbol';
import type { TradingHub } from '../../model/tradingHub';
import { CandleSeries } from './candleSeries';
import { type ChartCandle, parseHistoryCandle, rateToCandle } from './candles';
import { type ChartPeriod, type ChartSettings, minutesOf, readChartSettings, writeChartSettings } from './chartSettings';

export type ChartSymbol = Pick<TradingSymbol, 'id' | 'name' | 'digits' | 'description' | 'baseName' | 'iconUrl'>;

interface Sources {
  readonly client: Pick<HttpClient, 'send'>;
  readonly hub: Pick<TradingHub, 'connection' | 'events' | 'subscribeCandles'>;
  /** Trading server of an account. */
  readonly serverOf: (accountId: string) => string | undefined;
  readonly store: Pick<NamedStore, 'read' | 'write'>;
  readonly userId: () => string | undefined;
  readonly log: Logger;
}

/** Candles and chart settings, cached until sign-out. */
export class CandleChartRepository {
  readonly #sources: Sources;
  readonly #series = new Map<string, CandleSeries>();
  #settings: Promise<ChartSettings> | undefined;

  constructor(sources: Sources) {
    this.#sources = sources;
  }

  series(accountId: string, symbol: Pick<ChartSymbol, 'id' | 'name'>, period: ChartPeriod): CandleSeries {
    const key = `${accountId} ${symbol.id} ${period}`;
    let series = this.#series.get(key);
    if (!series) {
      const minutes = minutesOf(period);
      series = new CandleSeries({
        minutes,
        fetch: (limit, offset) => this.#fetchCandleHistory(accountId, symbol.name, minutes, limit, offset),
        live: this.#live(accountId, symbol.name, minutes),
        returns: this.#returns(accountId),
        log: this.#sources.log,
      });
      this.#series.set(key, series);
    }
    return series;
  }

  /** Requests the first candles while the page of their chart is still rendered. The chart retries, and reports errors. */
  async prefetch(accountId: string, symbol: Pick<ChartSymbol, 'id' | 'name'>): Promise<void> {
    const { period } = await this.loadChartSettings();
    const series = this.series(accountId, symbol, period);
    if (series.candles.length === 0) await series.refresh().catch(() => undefined);
  }

  /** The user's last settings, for all instruments. */
  loadChartSettings(): Promise<ChartSettings> {
    this.#settings ??= this.#sources.store.read(this.#settingsKey, readChartSettings).then(
      (settings) => settings ?? readChartSettings(undefined),
      (error: unknown) => {
        this.#sources.log.exception('Chart settings cannot be read', error, 'CandleChartRepository');
        return readChartSettings(undefined);
      },
    );
    return this.#settings;
  }

  /** Applied at once. A failed write only loses the choice at the next start. */
  persistChartSettings(settings: ChartSettings, symbol: Pick<ChartSymbol, 'id' | 'name'>): void {
    this.#settings = Promise.resolve(settings);
    this.#sources.store
      .write(this.#settingsKey, writeChartSettings(settings, symbol))
      .catch((error: unknown) => this.#sources.log.exception('Chart settings cannot be kept', error, 'CandleChartRepository'));
  }

  get #settingsKey(): string {
    return `chartsSettings-${this.#sources.userId() ?? ''}`;
  }

  async #fetchCandleHistory(accountId: string, name: string, minutes: number, limit: number, offset: number): Promise<ChartCandle[]> {
    const candles = await this.#sources.client.send(
      {
        area: 'symbols',
        serverId: this.#sources.serverOf(accountId) ?? '',
        path: 'history',
        query: { SymbolName: name, Period: minutes, Limit: limit, Offset: offset },
        bearer: 'user',
        // Never cached: the response changes with every candle.
      },
      (json) => readableList(json, parseHistoryCandle, 'history'),
    );
    return candles.toReversed();
  }

  #live(accountId: string, name: string, minutes: number): Observable<readonly ChartCandle[]> {
    const { hub } = this.#sources;
    return new Observable((listener) => {
      const listening = hub.events.subscribe((event) => {
        if (event.type !== 'candles' || event.accountId !== accountId || event.period !== minutes) return;
        if (event.symbol.toUpperCase() === name.toUpperCase()) listener.next(event.candles.map(rateToCandle));
      });
      listening.add(hub.subscribeCandles(name, minutes));
      return listening;
    });
  }

  #returns(accountId: string): Observable<unknown> {
    return this.#sources.hub.connection.pipe(
      map((connection) => connection.accountId === accountId && connection.state === 'connected'),
      distinctUntilChanged(),
      skip(1),
      filter(Boolean),
    );
  }
}
