import type { Candle, Period } from '../market/candles';
import type { Quote } from '../market/feed';
import type { Instrument } from '../market/instruments';
import type { Market } from '../market/market';
import type { Channel } from './channel';
import { Repeated } from './repeated';
import { candleJson, quoteJson } from './wireRecords';

interface CandleStream {
  readonly instrument: Instrument;
  readonly period: Period;
  sent?: Candle;
}

/** Quotes and candles subscribed by one connection. */
export class PriceStream {
  readonly #market: Market;
  readonly #channel: Channel;
  readonly #quotes = new Map<Instrument, Quote | undefined>();
  readonly #candles = new Map<string, CandleStream>();
  readonly #quoteTimer = new Repeated(() => this.#sendQuotes());

  constructor(market: Market, channel: Channel) {
    this.#market = market;
    this.#channel = channel;
    market.events.on('second', this.#sendCandles);
  }

  /** Unknown names are ignored. */
  addQuotes(names: readonly string[], frequency: number): void {
    for (const instrument of this.#find(names)) this.#quotes.set(instrument, undefined);
    this.#sendQuotes();
    this.#quoteTimer.every(frequency);
  }

  removeQuotes(names: readonly string[]): void {
    for (const instrument of this.#find(names)) this.#quotes.delete(instrument);
    if (this.#quotes.size === 0) this.#quoteTimer.every(0);
  }

  addCandles(name: string, period: Period): void {
    const instrument = this.#market.find(name);
    if (!instrument) return;
    const stream = { instrument, period };
    this.#candles.set(`${name} ${period}`, stream);
    this.#sendCandle(stream);
  }

  removeCandles(name: string, period: number): void {
    this.#candles.delete(`${name} ${period}`);
  }

  close(): void {
    this.#quoteTimer.every(0);
    this.#market.events.off('second', this.#sendCandles);
  }

  #find(names: readonly string[]): Instrument[] {
    return names.flatMap((name) => this.#market.find(name) ?? []);
  }

  #sendQuotes(): void {
    const changed: object[] = [];
    for (const [instrument, sent] of this.#quotes) {
      const quote = this.#market.quote(instrument.name);
      if (quote === sent || !this.#market.hasQuotes(instrument)) continue;
      this.#quotes.set(instrument, quote);
      if (!sent || !quote.bid.eq(sent.bid) || !quote.ask.eq(sent.ask)) changed.push(quoteJson(instrument, quote));
    }
    if (changed.length > 0) this.#channel.emit('SendQuotes', changed);
  }

  readonly #sendCandles = (): void => {
    for (const stream of this.#candles.values()) this.#sendCandle(stream);
  };

  /** A finished candle is sent once more together with the new one. */
  #sendCandle(stream: CandleStream): void {
    const { instrument, period, sent } = stream;
    if (!this.#market.hasQuotes(instrument)) return;
    const [running] = this.#market.candles(instrument, period, 1);
    if (!running || (running.start === sent?.start && running.c === sent.c && running.volume === sent.volume)) return;
    const candles = sent && sent.start !== running.start ? this.#market.candles(instrument, period, 2).reverse() : [running];
    stream.sent = running;
    this.#channel.emit('SendRates', [{ s: instrument.name, p: period, r: candles.map((candle) => candleJson(instrument, candle)) }]);
  }
}
