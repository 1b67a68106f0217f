import { type Decimal, decimal } from '../../core/decimal';
import { type JsonObject, RequiredCastException, required, requiredList } from '../../core/wire/json';
import { isPendingType, isSameLevel, type Side, sideOf } from './orderRules';
import type { OrderChange, TradeRecord } from './tradingHub';

/** What the user has asked for, with all that tells its outcome in the account's records. */
export type OrderRequest = { readonly symbol: string } & (
  | {
      readonly type: 'place';
      readonly side: Side;
      readonly volume: Decimal;
      /** Timestamp of the broker's clock, in milliseconds. */
      readonly earliest: number;
      /** Orders since then that are not this one. */
      readonly others: readonly number[];
    }
  /** `volume`: of the trade before. `rest`: what stays open. */
  | { readonly type: 'close'; readonly orderId: number; readonly volume: Decimal; readonly rest: Decimal }
  | { readonly type: 'remove'; readonly orderId: number }
  | ({ readonly type: 'modify' } & OrderChange)
);

export interface OrderOutcome {
  /** False if the order has ended otherwise before its change or deletion. */
  readonly isDone: boolean;
  readonly orderId: number;
  /** Undefined if the account does not list it. After a close: what is left of the trade. */
  readonly order?: TradeRecord | undefined;
}

type PlaceRequest = Extract<OrderRequest, { readonly type: 'place' }>;

/** Whether the orders of two requests look the same. */
const isSameOrder = (a: PlaceRequest, b: OrderRequest): b is PlaceRequest =>
  b.type === 'place' && a.symbol === b.symbol && a.side === b.side && a.volume.eq(b.volume);

/** Another request whose outcome is unknown. */
interface Rival {
  readonly request: OrderRequest;
  /** The broker itself may still answer it. */
  readonly isOpen: boolean;
  /** It gets an order before this one. */
  readonly isFirst: boolean;
}

const fits = (request: PlaceRequest, { id, openTime, state, symbol, volume, type }: TradeRecord): boolean =>
  !request.others.includes(id) &&
  openTime.getTime() >= request.earliest &&
  state !== 'closedPart' &&
  state !== 'deleted' &&
  symbol === request.symbol &&
  volume.eq(request.volume) &&
  sideOf(type) === request.side;

/** Gives each of the equal requests an order, in their sequence. */
function placedBy(request: PlaceRequest, records: readonly TradeRecord[], rivals: readonly Rival[]): TradeRecord | undefined {
  const taken = new Set<TradeRecord>();
  const take = (each: PlaceRequest): TradeRecord | undefined => {
    const order = records.find((record) => !taken.has(record) && fits(each, record));
    if (order) taken.add(order);
    return order;
  };
  const equal = rivals.flatMap(({ request: other, ...rest }) => (isSameOrder(request, other) ? { ...rest, request: other } : []));
  for (const rival of equal) if (rival.isFirst) take(rival.request);
  const placed = take(request);
  const isClaimed = (order: TradeRecord): boolean =>
    equal.some(({ request: other, isOpen, isFirst }) => isOpen && !isFirst && fits(other, order) && !take(other));
  return placed && !isClaimed(placed) ? placed : undefined;
}

/** Undefined if the records contain no outcome yet. */
export function outcomeOf(request: OrderRequest, records: readonly TradeRecord[], rivals: readonly Rival[]): OrderOutcome | undefined {
  if (request.type === 'place') {
    const placed = placedBy(request, records, rivals);
    return placed && { isDone: true, orderId: placed.id, order: placed };
  }
  const { type, orderId } = request;
  const order = records.find(({ id }) => id === orderId);
  // A list may be incomplete for some seconds after a restart of the trading server: only the ended order itself proves its end.
  if (!order) return undefined;
  if (order.state !== 'openNormal' && order.state !== 'openRemand' && order.state !== 'openRestored')
    return { isDone: type === 'close' || (type === 'remove' && isPendingType(order.type)), orderId };
  // Another device may have closed less in the meantime.
  const isClosed = type === 'close' && order.volume.lte(request.rest);
  const isModified =
    type === 'modify' &&
    order.price.eq(request.price) &&
    isSameLevel(request.stopLoss, order.stopLoss) &&
    isSameLevel(request.takeProfit, order.takeProfit);
  return isClosed || isModified ? { isDone: true, orderId, order } : undefined;
}

const readDecimal = (value: unknown): Decimal => decimal(required(value, 'string'));
const readLevel = (value: unknown): Decimal | undefined => (value === undefined ? undefined : readDecimal(value));

export function readOrderRequest(json: JsonObject): OrderRequest {
  const { type } = json;
  const symbol = required(json.symbol, 'string');
  if (type === 'place') {
    return {
      ...{ type, symbol },
      side: json.side === 'sell' ? 'sell' : 'buy',
      volume: readDecimal(json.volume),
      earliest: required(json.earliest, 'number'),
      others: requiredList(json.others, (id) => required(id, 'int')),
    };
  }
  const orderId = required(json.orderId, 'int');
  if (type === 'remove') return { type, symbol, orderId };
  // Earlier versions did not write the volume.
  if (type === 'close') return { type, symbol, orderId, volume: readDecimal(json.volume ?? json.rest), rest: readDecimal(json.rest) };
  if (type !== 'modify') throw new RequiredCastException(`${type} is no request for an order`);
  const { price, stopLoss, takeProfit } = json;
  return { type, symbol, orderId, price: readDecimal(price), stopLoss: readLevel(stopLoss), takeProfit: readLevel(takeProfit) };
}
