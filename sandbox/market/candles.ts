import type { MarketHours } from './hours';
import type { Instrument } from './instruments';
import { type Bar, type BarSize, even, firstDay } from './prices';
import type { Tape } from './tape';

const daySeconds = 86400;
const oldestStart = (firstDay + 1) * daySeconds;
const hoursOfDay = Array.from({ length: 24 }, (_, hour) => hour * 3600);

/** Candle periods in minutes. */
export const periods = [1, 5, 15, 30, 60, 240, 1440, 10080, 43200] as const;
export type Period = (typeof periods)[number];
export const isPeriod = (value: unknown): value is Period => periods.some((period) => period === value);

type PieceSize = 60 | 300 | 3600;
const shorter = { 3600: 300, 300: 60, 60: 1 } as const;

export interface Candle extends Bar {
  /** Seconds since 1970. */
  readonly start: number;
  readonly volume: number;
}

interface Piece extends Bar {
  /** Number of finished seconds with an open market. */
  readonly traded: number;
}

const pieceSize = (period: Period): PieceSize => (period === 1 ? 60 : period < 60 ? 300 : 3600);

function candleStart(period: Period, second: number): number {
  const day = Math.floor(second / daySeconds);
  if (period === 10080) return (day - ((day + 3) % 7)) * daySeconds;
  if (period < 10080) return Math.floor(second / (period * 60)) * period * 60;
  const date = new Date(second * 1000);
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth()) / 1000;
}

function candleEnd(period: Period, start: number): number {
  return period === 43200 ? candleStart(period, start + 32 * daySeconds) : start + period * 60;
}

function merge(pieces: readonly Piece[]): Piece | undefined {
  const [first, last] = [pieces[0], pieces.at(-1)];
  if (!first || !last) return undefined;
  let { h, l, traded } = first;
  for (const piece of pieces.slice(1)) {
    h = Math.max(h, piece.h);
    l = Math.min(l, piece.l);
    traded += piece.traded;
  }
  return { o: first.o, h, l, c: last.c, traded };
}

/** Candles built from bids, up to the current second. */
export class Candles {
  readonly #tape: Tape;
  readonly #hours: MarketHours;

  constructor(tape: Tape, hours: MarketHours) {
    this.#tape = tape;
    this.#hours = hours;
  }

  /** Newest first; skips `offset` candles. The newest one may still be running. */
  list(instrument: Instrument, period: Period, now: number, limit: number, offset = 0): Candle[] {
    const candles: Candle[] = [];
    let at = this.#hours.lastOpen(instrument, now);
    for (let i = 0; i < offset + limit && at >= oldestStart; i++) {
      const start = candleStart(period, at);
      const candle = i < offset ? undefined : this.#candle(instrument, period, start, now);
      if (candle) candles.push(candle);
      at = this.#hours.lastOpen(instrument, start - 1);
    }
    return candles;
  }

  #candle(instrument: Instrument, period: Period, start: number, now: number): Candle | undefined {
    const size = pieceSize(period);
    const pieces: Piece[] = [];
    let volume = 0;
    for (let at = Math.max(start, oldestStart); at < candleEnd(period, start) && at <= now; at += size) {
      // Optimisation: adding up the day's hours gives the same result with a hundred times the work.
      if (period >= 1440 && this.#isWholeDay(instrument, at, now)) {
        pieces.push({ ...this.#tape.bar(instrument, daySeconds, at), traded: daySeconds });
        for (const hour of hoursOfDay) volume += this.#volume(instrument, size, at + hour);
        at += daySeconds - size;
        continue;
      }
      const piece = this.#piece(instrument, size, at, now);
      if (!piece) continue;
      pieces.push(piece);
      volume += Math.max(1, Math.round((this.#volume(instrument, size, at) * piece.traded) / size));
    }
    const whole = merge(pieces);
    return whole && { start, o: whole.o, h: whole.h, l: whole.l, c: whole.c, volume };
  }

  /** Whether a finished day starts here, with an open market throughout and no manual price moves. */
  #isWholeDay(instrument: Instrument, start: number, now: number): boolean {
    const end = start + daySeconds;
    if (start % daySeconds !== 0 || end > now || this.#tape.isMoved(instrument, start, end) || this.#hours.isBroken(instrument, start, end))
      return false;
    return hoursOfDay.every((hour) => this.#hours.isOpen(instrument, start + hour));
  }

  #piece(instrument: Instrument, size: PieceSize | 1, start: number, now: number): Piece | undefined {
    const end = start + size;
    const isWhole = end - 1 <= now && !this.#tape.isMoved(instrument, start, end) && !this.#hours.isBroken(instrument, start, end);
    if (size === 1 || isWhole)
      return this.#hours.isOpen(instrument, start) ? { ...this.#tape.bar(instrument, size, start), traded: size } : undefined;
    const pieces: Piece[] = [];
    for (let at = start; at < end && at <= now; at += shorter[size]) {
      const piece = this.#piece(instrument, shorter[size], at, now);
      if (piece) pieces.push(piece);
    }
    return merge(pieces);
  }

  #volume(instrument: Instrument, size: BarSize, start: number): number {
    return Math.round((size / 60) * (20 + 60 * even(`${this.#tape.seed}|${instrument.name}|volume|${size}|${start}|`)));
  }
}
