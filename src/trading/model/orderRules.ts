import { type Decimal, decimal, digitsOf, max, min, parseDecimal, type Rounding, round, zero } from '../../core/decimal';
import type { Conversion, Rate } from './symbols/conversion';
import { type TradingSymbol, usualDigits } from './symbols/symbol';
import type { TradeRecord, TradeType } from './tradingHub';

export type Side = 'buy' | 'sell';
export type TradeOrderType = Exclude<TradeType, 'balance' | 'credit'>;
type PendingType = Exclude<TradeOrderType, Side>;

export interface Prices {
  readonly bid: Decimal;
  readonly ask: Decimal;
}

/** Limits for orders on an instrument. */
export interface OrderTerms {
  readonly symbol: string;
  readonly digits: number;
  readonly tick: Decimal;
  /** Minimum distance of stops and pending prices from the market. */
  readonly distance: Decimal;
  /** Units per lot. */
  readonly contract: Decimal;
  readonly lotMin: Decimal;
  readonly lotMax: Decimal;
  readonly lotStep: Decimal;
  /** Undefined if only the broker knows what a price difference is worth: then there are no amounts, and no margin. */
  readonly conversion: Conversion | undefined;
}

type Specification = Pick<
  TradingSymbol,
  | 'name'
  | 'digits'
  | 'areDigitsGuessed'
  | 'tickSize'
  | 'minimumStopDistance'
  | 'contractSize'
  | 'lotMin'
  | 'lotMax'
  | 'lotStep'
  | 'conversion'
>;

/** For instruments with unknown limits. */
export const defaultLots: Pick<OrderTerms, 'lotMin' | 'lotStep'> = { lotMin: decimal('0.01'), lotStep: decimal('0.01') };

/** Undefined if the broker left out values that are needed to check an order. */
export function termsOf(symbol: Specification): OrderTerms | undefined {
  const { name, digits, contractSize, lotMin, lotMax, lotStep, minimumStopDistance, conversion } = symbol;
  if (symbol.areDigitsGuessed || !contractSize?.gt(0) || !lotMin || !lotMax) return undefined;
  const tick = symbol.tickSize?.gt(0) ? symbol.tickSize : decimal(`1e-${digits}`);
  return {
    symbol: name,
    digits,
    tick,
    // Many brokers ask for none. A stop at the market itself would close the trade as it opens.
    distance: max(tick, (minimumStopDistance ?? zero).times(tick)),
    contract: contractSize,
    lotMin,
    lotMax,
    lotStep: lotStep?.gt(0) ? lotStep : defaultLots.lotStep,
    conversion,
  };
}

/**
 * For an open trade or pending order. If its instrument is no longer listed, or lacks values, its stops are typed as prices, and only the
 * broker checks their distance.
 */
export function termsOfOrder({ symbol: name, digits = usualDigits, volume }: TradeRecord, symbol: Specification | undefined): OrderTerms {
  const known = symbol && termsOf(symbol);
  if (known) return known;
  const tick = decimal(`1e-${digits}`);
  return { symbol: name, digits, tick, distance: zero, contract: zero, ...defaultLots, lotMax: volume, conversion: undefined };
}

/** The broker refuses prices between two ticks. */
export const onTick = (price: Decimal, { tick }: Pick<OrderTerms, 'tick'>, rounding?: Rounding): Decimal =>
  round(price.div(tick), 0, rounding).times(tick);

/** Distance of suggested prices from the market, which leaves it room to move before and after the order is sent. */
export const safeDistance = ({ distance, tick }: OrderTerms, { bid, ask }: Prices): Decimal =>
  [distance.times(2), ask.minus(bid).times(2)].reduce(max, tick);

export const isPendingType = (type: TradeType): type is PendingType => /Limit$|Stop$/.test(type);
export const sideOf = (type: TradeType): Side | undefined => (/^buy/.test(type) ? 'buy' : /^sell/.test(type) ? 'sell' : undefined);

/** Negative for sales; zero for records that are no trades. */
export const signedVolume = ({ type, volume }: { readonly type: TradeType; readonly volume: Decimal }): Decimal =>
  sideOf(type) === 'buy' ? volume : sideOf(type) === 'sell' ? volume.neg() : zero;

export const openingPrice = (side: Side, { bid, ask }: Prices): Decimal => (side === 'buy' ? ask : bid);
export const closingPrice = (side: Side, { bid, ask }: Prices): Decimal => (side === 'buy' ? bid : ask);

/** A pending price that equals the market counts as a limit. */
export function pendingType(side: Side, price: Decimal, prices: Prices): TradeOrderType {
  if (side === 'buy') return price.lte(prices.ask) ? 'buyLimit' : 'buyStop';
  return price.gte(prices.bid) ? 'sellLimit' : 'sellStop';
}

/** Next value of a stepper, at least zero. An unreadable text counts as zero. */
export const stepped = (text: string, step: Decimal): Decimal => max(zero, (parseDecimal(text) ?? zero).plus(step));

/** While a button is held, the step grows tenfold after every ten repetitions. */
export const leap = (step: Decimal, isUp: boolean, count: number): Decimal => step.times(10 ** Math.floor(count / 10)).times(isUp ? 1 : -1);

export const volumeDigits = ({ lotStep }: OrderTerms): number => digitsOf(lotStep);
export const fitsStep = (volume: Decimal, { lotStep }: Pick<OrderTerms, 'lotStep'>): boolean => volume.mod(lotStep).eq(0);

/** Price difference as the broker books it: in the account's unit, rounded to the cent. */
export function profitOf(side: Side, from: Decimal, to: Decimal, lots: Decimal, contract: Decimal, rate: Rate): Decimal {
  const difference = side === 'buy' ? to.minus(from) : from.minus(to);
  return round(difference.times(lots).times(contract).times(rate.times).div(rate.by), rate.digits);
}

export function marginOf(price: Decimal, lots: Decimal, contract: Decimal, rate: Rate, leverage: number): Decimal {
  return round(price.times(lots).times(contract).times(rate.times).div(rate.by.times(leverage)), rate.digits);
}

/** Some instruments have a lower leverage than the account. */
export const leverageOf = (
  accountLeverage: number | undefined,
  { maximumLeverage }: Pick<TradingSymbol, 'maximumLeverage'>,
): number | undefined =>
  accountLeverage && maximumLeverage?.gt(0) ? Math.min(accountLeverage, maximumLeverage.toNumber()) : accountLeverage;

/** Price at which a trade has won or lost an amount. Never zero, because the broker takes that as "no level". */
export function priceAt(side: Side, from: Decimal, profit: Decimal, lots: Decimal, terms: OrderTerms, rate: Rate): Decimal | undefined {
  const { contract, tick } = terms;
  const perPoint = lots.times(contract).times(rate.times);
  if (perPoint.eq(0)) return undefined;
  const difference = profit.times(rate.by).div(perPoint);
  const price = onTick(side === 'buy' ? from.plus(difference) : from.minus(difference), terms);
  return price.eq(0) ? tick : price;
}

export interface Bounds {
  readonly min?: Decimal;
  readonly max?: Decimal;
}

/** Allowed range of a pending price at the current market. */
export function pendingBounds(type: TradeOrderType, prices: Prices, { distance }: OrderTerms): Bounds {
  switch (type) {
    case 'buyLimit':
      return { max: prices.ask.minus(distance) };
    case 'buyStop':
      return { min: prices.ask.plus(distance) };
    case 'sellLimit':
      return { min: prices.bid.plus(distance) };
    case 'sellStop':
      return { max: prices.bid.minus(distance) };
    default:
      return {};
  }
}

/** Price from which stops are measured. A pending price too close to the market counts as the nearest allowed one. */
export function referencePrice(type: TradeOrderType, price: Decimal, prices: Prices, terms: OrderTerms): Decimal {
  const bounds = pendingBounds(type, prices, terms);
  const near = bounds.min ? max(price, bounds.min) : price;
  return bounds.max ? min(near, bounds.max) : near;
}

export type Level = 'takeProfit' | 'stopLoss';

/** The broker treats a missing level and zero alike. */
export const isSameLevel = (a: Decimal | undefined, b: Decimal | undefined): boolean => (a ?? zero).eq(b ?? zero);

/** Whether the level is above the opening price. */
export const isAbove = (side: Side, level: Level): boolean => (side === 'buy') === (level === 'takeProfit');

/** The nearest allowed stop loss or take profit. */
export const nearestLevel = (side: Side, level: Level, reference: Decimal, { distance }: OrderTerms): Decimal =>
  isAbove(side, level) ? reference.plus(distance) : reference.minus(distance);

/** Result at a level, unrounded: limits for typed amounts are rounded to the safe side. */
const amountAt = (side: Side, from: Decimal, to: Decimal, lots: Decimal, { contract }: OrderTerms, rate: Rate): Decimal =>
  (side === 'buy' ? to.minus(from) : from.minus(to)).times(lots).times(contract).times(rate.times).div(rate.by);

/** The same limits as amounts: at the nearest allowed level, and at a price of zero. */
export function moneyBounds(
  side: Side,
  level: Level,
  from: Decimal,
  nearest: Decimal,
  lots: Decimal,
  terms: OrderTerms,
  rate: Rate,
): Bounds {
  const min = round(amountAt(side, from, nearest, lots, terms, rate).abs(), rate.digits, 'up');
  const fallsToZero = !isAbove(side, level);
  return fallsToZero ? { min, max: round(amountAt(side, from, zero, lots, terms, rate).abs(), rate.digits, 'down') } : { min };
}
