import type { EventEmitter } from 'node:events';
import type { Clock } from '../clock';
import type { SandboxSettings } from '../settings';
import type { MarketEvents } from './events';
import type { Forced, MarketHours } from './hours';
import type { Instrument } from './instruments';

const forcedMinutes = 5;

export type TradeMode = 0 | 1 | 2;

interface ForcedMarket {
  readonly open?: boolean;
  readonly minutes?: number;
  readonly tradeMode?: TradeMode;
  readonly holiday?: boolean;
}

export interface SavedSessions {
  readonly forced: readonly (readonly [string, Forced[]])[];
  readonly modes: readonly (readonly [string, TradeMode])[];
}

/** Whether instruments can be traded now, and when that changes. */
export class Sessions {
  readonly #hours: MarketHours;
  readonly #events: EventEmitter<MarketEvents>;
  readonly #clock: Clock;
  readonly #settings: SandboxSettings;
  readonly #instruments: readonly Instrument[];
  readonly #modes = new Map<string, TradeMode>();
  /** The opening and closing times last sent to clients. */
  readonly #sent = new Map<string, { opening: number; closing: number }>();
  #sentAlwaysOpen = false;

  constructor(
    hours: MarketHours,
    events: EventEmitter<MarketEvents>,
    clock: Clock,
    settings: SandboxSettings,
    instruments: readonly Instrument[],
  ) {
    this.#hours = hours;
    this.#events = events;
    this.#clock = clock;
    this.#settings = settings;
    this.#instruments = instruments;
  }

  tradeMode({ name }: Instrument): TradeMode {
    return this.#modes.get(name) ?? 2;
  }

  status(instrument: Instrument): 'open' | 'closed' | 'holiday' {
    if (this.#hours.isHoliday(instrument, this.#now)) return 'holiday';
    return this.#hours.isOpen(instrument, this.#now) ? 'open' : 'closed';
  }

  next(instrument: Instrument): { opening: number; closing: number } {
    return this.#hours.next(instrument, this.#now);
  }

  force(instrument: Instrument, { open, minutes = forcedMinutes, tradeMode, holiday }: ForcedMarket): void {
    const now = this.#now;
    if (tradeMode !== undefined) this.#modes.set(instrument.name, tradeMode);
    if (holiday === false && this.#hours.isHoliday(instrument, now)) this.#hours.force(instrument, now);
    if (open !== undefined) this.#hours.force(instrument, now, { open, holiday: false, to: now + Math.round(minutes * 60) });
    if (holiday) this.#hours.force(instrument, now, { open: false, holiday: true });
    this.#sent.set(instrument.name, this.next(instrument));
    this.#events.emit('hours', [instrument]);
  }

  /** Notifies clients of markets that opened or closed, by the clock or by a changed setting. */
  announce(): void {
    const { alwaysOpen } = this.#settings;
    const isNewRule = alwaysOpen !== this.#sentAlwaysOpen;
    this.#sentAlwaysOpen = alwaysOpen;
    const changed = this.#instruments.filter((instrument) => {
      const sent = this.#sent.get(instrument.name);
      if (sent && !isNewRule && Math.min(sent.opening, sent.closing) > this.#now) return false;
      const next = this.next(instrument);
      this.#sent.set(instrument.name, next);
      return sent !== undefined && (sent.opening !== next.opening || sent.closing !== next.closing);
    });
    if (changed.length > 0) this.#events.emit('hours', changed);
  }

  reset(): void {
    this.#sent.clear();
    this.#modes.clear();
    this.#hours.forced.clear();
  }

  save(): SavedSessions {
    return { forced: [...this.#hours.forced], modes: [...this.#modes] };
  }

  load({ forced, modes }: SavedSessions): void {
    for (const [name, each] of forced) this.#hours.forced.set(name, each);
    for (const [name, mode] of modes) this.#modes.set(name, mode);
  }

  get #now(): number {
    return Math.floor(this.#clock.now() / 1000);
  }
}
