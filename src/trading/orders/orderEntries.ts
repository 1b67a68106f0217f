import { type Decimal, decimal, max, min, parseDecimal, round, zero } from '../../core/decimal';
import {
  closingPrice,
  isAbove,
  isPendingType,
  type Level,
  leap,
  type OrderTerms,
  onTick,
  openingPrice,
  type Prices,
  pendingType,
  priceAt,
  profitOf,
  type Side,
  safeDistance,
  stepped,
} from '../model/orderRules';
import type { Rate } from '../model/symbols/conversion';
import type { TradeRecord } from '../model/tradingHub';
import { type LevelFrame, levelReference, type StopLossTakeProfitInputMode } from './fieldErrors';

/** Fields with typed input. */
export type ValidationField = 'quantity' | 'pendingPrice' | Level;

export interface LevelInput {
  readonly isOn: boolean;
  readonly text: string;
  readonly mode: StopLossTakeProfitInputMode;
}

/** Input for a new or changed order, and the market it is checked against. */
export interface OrderEntries {
  readonly terms: OrderTerms;
  readonly side: Side;
  /** The trade or pending order as the broker has it; undefined for a new one. */
  readonly opened: TradeRecord | undefined;
  readonly quantityText: string;
  /** It is a pending order. */
  readonly isPending: boolean;
  readonly pendingPriceText: string;
  readonly takeProfit: LevelInput;
  readonly stopLoss: LevelInput;
  readonly prices: Prices | undefined;
  readonly rate: Rate | undefined;
  readonly marketOpen: boolean;
}

type Change = Partial<OrderEntries>;

const noPrices: Prices = { bid: zero, ask: zero };
const one = decimal(1);

/** Current reference for the levels. */
export function frameOf(entries: OrderEntries): LevelFrame {
  const { side, terms, opened, prices = noPrices, rate } = entries;
  const spread = prices.ask.minus(prices.bid);
  const common = { side, prices, spread, volume: parseDecimal(entries.quantityText) ?? zero, terms, rate };
  if (entries.isPending) {
    const price = parseDecimal(entries.pendingPriceText) ?? zero;
    const type = opened && isPendingType(opened.type) ? opened.type : pendingType(side, price, prices);
    return { ...common, type, price, openPrice: price };
  }
  if (!opened) return { ...common, type: side, price: openingPrice(side, prices), openPrice: openingPrice(side, prices) };
  // The levels of an open trade only have to be on the right side of the current price.
  return {
    ...common,
    type: side,
    price: closingPrice(side, prices),
    openPrice: opened.price,
    spread: zero,
    terms: { ...terms, distance: terms.tick },
  };
}

export interface LevelValue {
  readonly price: Decimal | undefined;
  /** Profit or loss at the level; undefined if the level is on the wrong side. */
  readonly profit: Decimal | undefined;
}

export function levelValue(level: Level, { text, mode }: Pick<LevelInput, 'text' | 'mode'>, frame: LevelFrame): LevelValue {
  const { side, price, openPrice, volume, terms, rate } = frame;
  const value = parseDecimal(text);
  if (!value) return { price: undefined, profit: undefined };
  if (mode === 'price') {
    const isOnItsSide = isAbove(side, level) ? value.gt(price) : value.lt(price);
    return { price: value, profit: rate && isOnItsSide ? profitOf(side, openPrice, value, volume, terms.contract, rate) : undefined };
  }
  const profit = level === 'stopLoss' ? value.abs().neg() : value;
  return rate ? { price: priceAt(side, openPrice, profit, volume, terms, rate), profit } : { price: undefined, profit: undefined };
}

/** In a new order a level is on as soon as its field has text. Existing orders have a switch. */
const withText = ({ opened }: OrderEntries, { mode, isOn }: LevelInput, text: string): LevelInput => ({
  mode,
  text,
  isOn: opened ? isOn : text !== '',
});

/** Decimals of a level, typed as a price or as money. */
export const levelDigits = ({ terms, rate }: OrderEntries, mode: StopLossTakeProfitInputMode): number =>
  mode === 'price' ? terms.digits : (rate?.digits ?? 2);

export function typeInto(entries: OrderEntries, field: ValidationField, text: string): Change {
  if (field === 'quantity') return { quantityText: text };
  if (field === 'pendingPrice') return { pendingPriceText: text };
  return { [field]: withText(entries, entries[field], text) };
}

/** `count` grows while the button is held. */
export function stepIn(entries: OrderEntries, field: 'pendingPrice' | Level, isUp: boolean, count: number): Change {
  const { terms, pendingPriceText } = entries;
  if (field === 'pendingPrice') {
    return { pendingPriceText: onTick(stepped(pendingPriceText, leap(terms.tick, isUp, count)), terms).toFixed(terms.digits) };
  }
  const input = entries[field];
  const isPrice = input.mode === 'price';
  const next = stepped(input.text, leap(isPrice ? terms.tick : one, isUp, count));
  const text = (isPrice ? onTick(next, terms) : next).toFixed(levelDigits(entries, input.mode));
  return { [field]: withText(entries, input, input.text === '' ? startOf(entries, field) : text) };
}

/** Default of an empty level. */
function startOf(entries: OrderEntries, level: Level): string {
  if (!entries.prices) return '';
  const { terms } = entries;
  const frame = frameOf(entries);
  const market = levelReference(level, frame);
  // A take profit is a profit, also for a trade that is losing.
  const references = level === 'takeProfit' ? [market, frame.openPrice] : [market];
  const away = safeDistance(terms, entries.prices);
  const price = isAbove(frame.side, level)
    ? onTick(references.reduce(max).plus(away), terms, 'up')
    : max(terms.tick, onTick(references.reduce(min).minus(away), terms, 'down'));
  if (entries[level].mode === 'price') return price.toFixed(terms.digits);
  return levelValue(level, { text: price.toString(), mode: 'price' }, frame).profit?.abs().toFixed(levelDigits(entries, 'usd')) ?? '';
}

export const switchLevel = (entries: OrderEntries, level: Level, isOn: boolean): Change => ({
  [level]: { ...entries[level], isOn, text: entries[level].text || startOf(entries, level) },
});

/** Converts a level between price and amount. One that cannot be reached is cleared. */
export function changeMode(entries: OrderEntries, level: Level, mode: StopLossTakeProfitInputMode): Change {
  const input = entries[level];
  if (input.mode === mode) return {};
  const { digits } = entries.terms;
  const { price, profit } = levelValue(level, input, frameOf(entries));
  const asPrice = price?.gt(0) ? round(price, digits, 'down').toFixed(digits) : '';
  const asAmount = profit?.eq(0) === false ? profit.abs().toFixed(levelDigits(entries, 'usd')) : '';
  return { [level]: withText(entries, { ...input, mode }, mode === 'price' ? asPrice : asAmount) };
}
