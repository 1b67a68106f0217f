import { BehaviorSubject } from 'rxjs';
import { brokerClock } from '../../../core/brokerClock';
import { isEqual } from '../../../core/isEqual';
import type { Logger } from '../../../core/log/logger';
import type { MarketHours } from './symbol';

export interface MarketState {
  readonly isOpen: boolean;
  /** Next opening if closed, next closing if open. Undefined if there is none. */
  readonly nextChange: Date | undefined;
  /** Open trades can only be closed. */
  readonly isClosingOnly?: boolean;
}

/** Maximum delay of a browser timer. A longer one would fire at once. */
const longestWait = 2 ** 31 - 1;

/** A time equal to now counts as past. Without trading there is no next change. */
export function marketStateAt(now: number, { marketOpenFrom, marketOpenTo, tradeMode }: MarketHours): MarketState {
  if (tradeMode === 'no') return { isOpen: false, nextChange: undefined };
  const ahead = [marketOpenFrom, marketOpenTo].filter((time) => time.getTime() > now);
  const nextChange = ahead.reduce<Date | undefined>((first, time) => (first && first <= time ? first : time), undefined);
  // If both are over, the broker's next hours are late, as after a nightly break: the later one has happened last.
  const isOpen = nextChange ? nextChange === marketOpenTo : marketOpenFrom > marketOpenTo;
  return { isOpen, nextChange, ...(tradeMode === 'close' && { isClosingOnly: true }) };
}

interface Entry {
  readonly state: BehaviorSubject<MarketState | undefined>;
  hours: MarketHours | undefined;
  timer: ReturnType<typeof setTimeout> | undefined;
}

/** Whether each market is open. Updated at every opening and closing, and when the broker sends new hours. */
export class MarketStatus {
  readonly #entries = new Map<string, Entry>();
  /** Instruments of whose hours the trading server keeps the app informed. */
  readonly #live = new Set<string>();
  readonly #log: Logger;

  constructor(log: Logger) {
    this.#log = log;
  }

  /** Undefined until the hours are known. */
  of(symbolName: string): BehaviorSubject<MarketState | undefined> {
    return this.#entry(symbolName).state;
  }

  /** Takes the hours of an instrument list, which may be older than what the trading server has sent. */
  update(hours: readonly MarketHours[]): void {
    for (const each of hours) if (!this.#live.has(each.name)) this.#take(each);
  }

  updateLive(hours: readonly MarketHours[]): void {
    for (const each of hours) {
      this.#live.add(each.name);
      this.#take(each);
    }
  }

  /** The trading server's hours may be outdated from now on. It sends all of them to each new connection. */
  endLive(): void {
    this.#live.clear();
  }

  dispose(): void {
    for (const { state, timer } of this.#entries.values()) {
      clearTimeout(timer);
      state.complete();
    }
  }

  #take(hours: MarketHours): void {
    const entry = this.#entry(hours.name);
    entry.hours = hours;
    this.#log.debug(() => `symbol ${hours.name} changed to ${JSON.stringify(hours)}`, 'SymbolMarketStatusService');
    this.#decide(entry);
  }

  #entry(name: string): Entry {
    let entry = this.#entries.get(name);
    if (!entry) {
      entry = { state: new BehaviorSubject<MarketState | undefined>(undefined), hours: undefined, timer: undefined };
      this.#entries.set(name, entry);
    }
    return entry;
  }

  #decide(entry: Entry): void {
    const { hours } = entry;
    if (!hours) return;
    const now = brokerClock.now();
    const next = marketStateAt(now, hours);
    clearTimeout(entry.timer);
    if (next.nextChange) {
      entry.timer = setTimeout(() => this.#decide(entry), Math.min(next.nextChange.getTime() - now, longestWait));
    } else if (hours.tradeMode !== 'no') {
      const { name, marketOpenFrom, marketOpenTo } = hours;
      this.#log.warning(
        () => `${name}: incorrect marketOpenFrom: ${marketOpenFrom.toISOString()} and marketOpenTo: ${marketOpenTo.toISOString()}`,
        'MarketStatus',
      );
    }
    if (!isEqual(entry.state.value, next)) entry.state.next(next);
  }
}
