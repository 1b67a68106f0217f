/*
 * Builds the description of one symbol that the app receives, from the fixed data of its
 * instrument and a snapshot of the market. The caller supplies the snapshot; nothing is looked up
 * or stored here. Trading hours come from a table by category, and the smallest stop distance from
 * stopDistance.
 */
import type { Big } from 'big.js';
import { isoTime } from '../isoTime';
import type { Quote } from './feed';
import type { CategoryName, Instrument } from './instruments';
import { stopDistance } from './stopDistance';

/**
 * The changing part of a symbol. The changes of bid and ask are measured from `before` to `quote`,
 * and `hours` counts in seconds, which are multiplied by 1000 for isoTime.
 */
interface SymbolNow {
  readonly quote: Quote;
  readonly before: Quote;
  readonly previousClose: Big;
  readonly marginPerLot: Big;
  readonly tradeMode: number;
  readonly hours: { readonly opening: number; readonly closing: number };
}

const noBreak = { sessionBreakFirstStart: null, sessionBreakFirstEnd: null, sessionBreakSecondStart: null, sessionBreakSecondEnd: null };
const allDay = { tradingStart: '00:00', tradingEnd: '24:00', ...noBreak };
/**
 * The spread must come first: it brings nulls for both breaks, and the keys after it then fill in
 * the first break only.
 */
const brokenWeek = {
  ...allDay,
  lateStartOnSunday: '23:00',
  earlyStopOnFriday: '22:00',
  sessionBreakFirstStart: '22:00',
  sessionBreakFirstEnd: '23:00',
};

const sessions: Record<CategoryName, object> = {
  forex: { ...allDay, lateStartOnSunday: '22:00', earlyStopOnFriday: '22:00' },
  indices: brokenWeek,
  commodities: brokenWeek,
  soft_commodities: brokenWeek,
  crypto: { ...allDay, lateStartOnSunday: null, earlyStopOnFriday: null },
  shares: { ...allDay, tradingStart: '14:00', tradingEnd: '21:00', lateStartOnSunday: null, earlyStopOnFriday: null },
};

/** Keys of the app's texts; US500 is listed there under its older name. */
const descriptionKey = (name: string) => `symbols_short_description_${name === 'US500' ? 'spx500' : name.toLowerCase()}`;

/** `origin`: where the app is served, for example http://localhost:5173. */
export function symbolJson(instrument: Instrument, now: SymbolNow, origin: string): object {
  const { id, name, code, description, category, currency, digits, tick, spread, contract, lots } = instrument;
  const { quote, before, previousClose, marginPerLot, tradeMode, hours } = now;
  // Prices are padded to the digits of the instrument, while toFixed without an argument keeps a
  // value's own digits and avoids exponents: a tick of 1e-8 becomes 0.00000001. A spread of 13
  // ticks is sent as a typical spread of 1.3.
  return {
    id,
    symbolName: name,
    baseSymbolName: code,
    currency,
    localization: { key: descriptionKey(code), translations: { en: description } },
    categoryId: category.id,
    sortOrder: id,
    iconUrl: `${origin}/static-content/symbols/${name}/icon.svg`,
    digits,
    lastBid: quote.bid.toFixed(digits),
    lastAsk: quote.ask.toFixed(digits),
    lastBidChange: quote.bid.minus(before.bid).toFixed(digits),
    lastAskChange: quote.ask.minus(before.ask).toFixed(digits),
    previousClose: previousClose.toFixed(digits),
    tradeMode,
    marketOpenFrom: isoTime(hours.opening * 1000),
    marketOpenTo: isoTime(hours.closing * 1000),
    contractSize: contract.toFixed(),
    lotMin: lots.min.toFixed(),
    lotMax: lots.max.toFixed(),
    lotStep: lots.step.toFixed(),
    tickSize: tick.toFixed(),
    minimumStopDistance: String(stopDistance(instrument)),
    maximumLeverage: String(instrument.leverage),
    swapLong: instrument.charges.long.toFixed(),
    swapShort: instrument.charges.short.toFixed(),
    marginPerLot: marginPerLot.toFixed(2),
    commission: '3',
    typicalSpread: String(spread / 10),
    tradingSessions: { id: category.id, ...sessions[category.name] },
  };
}
