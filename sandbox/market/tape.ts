import type { Instrument } from './instruments';
import type { Bar, BarSize, Prices } from './prices';

/** A manual price move: multiplies all prices from this second on. */
export interface Move {
  readonly at: number;
  readonly factor: number;
}

/** Limit of the factor; beyond it a price would lose all its digits. */
const farthest = 100;

/** Generated prices combined with the manual moves. */
export class Tape {
  readonly moves = new Map<string, Move[]>();
  readonly #prices: Prices;

  constructor(prices: Prices) {
    this.#prices = prices;
  }

  get seed(): number {
    return this.#prices.seed;
  }

  /** Exact for bars of one second, and for longer ones without a manual move inside. */
  bar(instrument: Instrument, size: BarSize, start: number): Bar {
    const { o, h, l, c } = this.#prices.bar(instrument, size, start);
    const before = this.#factor(instrument, start - 1);
    const after = this.#factor(instrument, start);
    if (before === after) return before === 1 ? { o, h, l, c } : { o: o * before, h: h * before, l: l * before, c: c * before };
    const [from, to] = [o * before, c * after];
    return { o: from, h: Math.max(from, to), l: Math.min(from, to), c: to };
  }

  bid(instrument: Instrument, second: number): number {
    return this.#prices.bar(instrument, 1, second).c * this.#factor(instrument, second);
  }

  isMoved(instrument: Instrument, start: number, end: number): boolean {
    return this.moves.get(instrument.name)?.some(({ at }) => at >= start && at < end) ?? false;
  }

  /** False = too far from the generated price, nothing moved. */
  move(instrument: Instrument, second: number, to: { percent: number } | { bid: number }): boolean {
    const present = this.#factor(instrument, second);
    const factor = 'bid' in to ? to.bid / this.#prices.bar(instrument, 1, second).c : present * (1 + to.percent / 100);
    if (factor > farthest || factor < 1 / farthest) return false;
    const earlier = (this.moves.get(instrument.name) ?? []).filter(({ at }) => at < second);
    this.moves.set(instrument.name, [...earlier, { at: second, factor }]);
    return true;
  }

  #factor(instrument: Instrument, second: number): number {
    return this.moves.get(instrument.name)?.findLast(({ at }) => at <= second)?.factor ?? 1;
  }
}
