const daySeconds = 86400;
/** 1 January 2015 as a day number. */
export const firstDay = 16436;

/** Length of a bar in seconds. */
export type BarSize = 86400 | 14400 | 3600 | 300 | 60 | 1;

/** For each bar size: the next longer one and how many fill it. */
const parts = {
  14400: { upper: 86400, count: 6 },
  3600: { upper: 14400, count: 4 },
  300: { upper: 3600, count: 12 },
  60: { upper: 300, count: 5 },
  1: { upper: 60, count: 60 },
} as const;

const memoLimit = 50_000;

export interface Bar {
  readonly o: number;
  readonly h: number;
  readonly l: number;
  readonly c: number;
}

interface Swinging {
  readonly name: string;
  readonly base: number;
  readonly vol: number;
}

function hash(text: string): number {
  let h = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) h = Math.imul(h ^ text.charCodeAt(i), 0x01000193);
  h = Math.imul(h ^ (h >>> 16), 0x85ebca6b);
  h = Math.imul(h ^ (h >>> 13), 0xc2b2ae35);
  return (h ^ (h >>> 16)) >>> 0;
}

/** Deterministic, evenly distributed number from 0 to 1 for a key. */
export const even = (key: string): number => hash(key) / 4294967296;

/** From -3 to 3, mostly near 0. */
const bell = (key: string): number => (even(`${key}a`) + even(`${key}b`) + even(`${key}c`) - 1.5) * 2;

/** Bids without manual moves: a pure function of seed, instrument and time, so that history and live prices always match. */
export class Prices {
  readonly seed: number;
  readonly #logs = new Map<string, number[]>();
  readonly #memo = new Map<string, readonly Bar[]>();

  constructor(seed: number) {
    this.seed = seed;
  }

  /** `start`: seconds since 1970, a multiple of `size`. */
  bar(instrument: Swinging, size: BarSize, start: number): Bar {
    if (size === daySeconds) return this.#day(instrument, start / daySeconds);
    const { upper, count } = parts[size];
    const from = Math.floor(start / upper) * upper;
    const key = `${this.seed}|${instrument.name}|${size}|${from}|`;
    let bars = this.#memo.get(key);
    if (!bars) {
      bars = split(this.bar(instrument, upper, from), count, key);
      if (this.#memo.size >= memoLimit) this.#memo.clear();
      this.#memo.set(key, bars);
    }
    const bar = bars[(start - from) / size];
    if (!bar) throw new RangeError(`no bar of ${size} s starts at ${start}`);
    return bar;
  }

  #day({ name, base, vol }: Swinging, day: number): Bar {
    const key = `${this.seed}|${name}|wick|${day}|`;
    const o = this.#dayClose({ name, base, vol }, day - 1);
    const c = this.#dayClose({ name, base, vol }, day);
    const wick = (side: string) => Math.exp(vol * (0.2 + 0.6 * even(key + side)));
    return { o, c, h: Math.max(o, c) * wick('h'), l: Math.min(o, c) / wick('l') };
  }

  #dayClose({ name, base, vol }: Swinging, day: number): number {
    const log = this.#logs.get(name) ?? [0];
    this.#logs.set(name, log);
    for (let i = log.length; i <= day - firstDay; i++)
      log[i] = 0.99 * (log[i - 1] ?? 0) + vol * bell(`${this.seed}|${name}|day|${firstDay + i}|`);
    const value = log[day - firstDay];
    if (value === undefined) throw new RangeError(`no price before day ${firstDay}`);
    return base * Math.exp(value);
  }
}

/** Splits a bar into shorter ones that add up to it exactly. */
function split(whole: Bar, count: number, key: string): Bar[] {
  const walk = [0];
  for (let i = 1; i <= count; i++) walk.push((walk[i - 1] ?? 0) + bell(key + i));
  const end = walk[count] ?? 0;
  const reach = whole.h - whole.l;
  const x = [whole.o];
  for (let i = 1; i < count; i++) {
    let v = whole.o + ((whole.c - whole.o) * i) / count + (0.6 * reach * ((walk[i] ?? 0) - (end * i) / count)) / Math.sqrt(count);
    if (v > whole.h) v = 2 * whole.h - v;
    if (v < whole.l) v = 2 * whole.l - v;
    x.push(Math.min(whole.h, Math.max(whole.l, v)));
  }
  x.push(whole.c);
  const at = (i: number) => x[i] ?? whole.c;
  let top = 1;
  let low = 1;
  for (let i = 2; i < count; i++) {
    if (at(i) > at(top)) top = i;
    if (at(i) < at(low)) low = i;
  }
  if (low === top) low = (top % (count - 1)) + 1;
  if (Math.max(whole.o, whole.c) < whole.h) x[top] = whole.h;
  if (Math.min(whole.o, whole.c) > whole.l) x[low] = whole.l;
  return x.slice(1).map((c, i) => {
    const o = at(i);
    const h = Math.max(o, c);
    const l = Math.min(o, c);
    return { o, c, h: h + ((whole.h - h) * even(`${key}h${i}`)) / 4, l: l - ((l - whole.l) * even(`${key}l${i}`)) / 4 };
  });
}
