import type { SandboxSettings } from '../settings';
import type { CategoryName, Instrument } from './instruments';

const hourSeconds = 3600;
const daySeconds = 86400;

/** Manual opening or closing of a market between two seconds; without `to` until it is reverted. */
export interface Forced {
  readonly from: number;
  readonly to?: number;
  readonly open: boolean;
  readonly holiday: boolean;
}

/** `day`: 0 = Sunday; `hour` in UTC. */
const regular: Record<CategoryName, (day: number, hour: number) => boolean> = {
  forex: (day, hour) => (day === 0 ? hour >= 22 : day === 5 ? hour < 22 : day !== 6),
  indices: brokenWeek,
  commodities: brokenWeek,
  soft_commodities: brokenWeek,
  crypto: () => true,
  shares: (day, hour) => day >= 1 && day <= 5 && hour >= 14 && hour < 21,
};

function brokenWeek(day: number, hour: number): boolean {
  if (day === 0) return hour >= 23;
  return day === 5 ? hour < 22 : day !== 6 && hour !== 22;
}

/** Trading hours of the instruments. All times are seconds since 1970. */
export class MarketHours {
  readonly forced = new Map<string, Forced[]>();
  readonly #settings: SandboxSettings;

  constructor(settings: SandboxSettings) {
    this.#settings = settings;
  }

  isOpen(instrument: Instrument, second: number): boolean {
    return (this.#forcedAt(instrument, second) ?? { open: this.#isRegular(instrument, second) }).open;
  }

  isHoliday(instrument: Instrument, second: number): boolean {
    return this.#forcedAt(instrument, second)?.holiday ?? false;
  }

  /** The latest open second up to this one. */
  lastOpen(instrument: Instrument, second: number): number {
    let at = second;
    while (!this.isOpen(instrument, at)) at = this.#edgeUpTo(instrument, at) - 1;
    return at;
  }

  /** Whether the market was opened or closed manually in this range, so that checking full hours is not enough. */
  isBroken(instrument: Instrument, start: number, end: number): boolean {
    const inside = (second: number | undefined) => second !== undefined && second > start && second < end;
    return this.forced.get(instrument.name)?.some(({ from, to }) => inside(from) || inside(to)) ?? false;
  }

  /** The next opening and the next closing, both in the future. */
  next(instrument: Instrument, now: number): { opening: number; closing: number } {
    const today = Math.floor(now / daySeconds) * daySeconds;
    const farClosing = today + 14 * daySeconds;
    const forced = this.#forcedAt(instrument, now);
    const forcedEnd = forced ? (forced.to ?? today + daySeconds) : now;
    const isOpen = (second: number) => {
      if (forced && second < forcedEnd) return forced.open;
      if (this.#isAlways(instrument)) return second < farClosing || second >= farClosing + hourSeconds;
      return this.#isRegular(instrument, second);
    };
    const change = (after: number) => {
      const before = isOpen(after);
      let at = after;
      do {
        const hour = (Math.floor(at / hourSeconds) + 1) * hourSeconds;
        at = forcedEnd > at ? Math.min(hour, forcedEnd) : hour;
      } while (isOpen(at) === before);
      return at;
    };
    const first = change(now);
    const second = change(first);
    return isOpen(now) ? { closing: first, opening: second } : { opening: first, closing: second };
  }

  /** Opens or closes the market manually from now on; without `switched` its regular hours apply again. */
  force(instrument: Instrument, now: number, switched?: { open: boolean; holiday: boolean; to?: number }): void {
    const past = (this.forced.get(instrument.name) ?? []).filter(({ from }) => from < now);
    const ended = past.map((each) => ((each.to ?? Infinity) > now ? { ...each, to: now } : each));
    this.forced.set(instrument.name, switched ? [...ended, { ...switched, from: now }] : ended);
  }

  #isAlways({ category }: Instrument): boolean {
    return category.name === 'crypto' || (this.#settings.alwaysOpen && category.name !== 'shares');
  }

  #isRegular(instrument: Instrument, second: number): boolean {
    if (this.#isAlways(instrument)) return true;
    const hour = Math.floor(second / hourSeconds);
    return regular[instrument.category.name]((Math.floor(hour / 24) + 4) % 7, hour % 24);
  }

  #forcedAt(instrument: Instrument, second: number): Forced | undefined {
    return this.forced.get(instrument.name)?.find(({ from, to = Infinity }) => from <= second && second < to);
  }

  #edgeUpTo(instrument: Instrument, second: number): number {
    const switches = (this.forced.get(instrument.name) ?? []).flatMap(({ from, to }) => (to === undefined ? [from] : [from, to]));
    return Math.max(Math.floor(second / hourSeconds) * hourSeconds, ...switches.filter((each) => each <= second));
  }
}
