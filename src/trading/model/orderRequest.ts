import { type Decimal, decimal } from '../../core/decimal';
import { type JsonObject, RequiredCastException, required, requiredList } from '../../core/wire/json';
import { isSameLevel, type Side, sideOf } from './orderRules';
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
  /** `rest`: the volume that stays open. */
  | { readonly type: 'close'; readonly orderId: number; readonly rest: Decimal }
  | { readonly type: 'remove'; readonly orderId: number }
  | ({ readonly type: 'modify' } & OrderChange)
);

export interface OrderOutcome {
  /** False if the order has ended before its change. */
  readonly isDone: boolean;
  readonly orderId: number;
  /** Undefined if the account does not list it. */
  readonly order?: TradeRecord | undefined;
}

/** Whether the orders of two requests look the same. */
export const isSameOrder = (a: OrderRequest, b: OrderRequest): boolean =>
  a.type === 'place' && b.type === 'place' && a.symbol === b.symbol && a.side === b.side && a.volume.eq(b.volume);

/** Other requests for the same order. */
interface Rivals {
  /** How many may still be answered by the broker itself. */
  readonly open: number;
  /** How many get an order before this one. */
  readonly before: number;
}

/** Undefined if the records contain no outcome yet. */
export function outcomeOf(request: OrderRequest, records: readonly TradeRecord[], rivals: Rivals): OrderOutcome | undefined {
  if (request.type === 'place') {
    const fitting = records.filter(
      ({ id, openTime, state, symbol, volume, type }) =>
        !request.others.includes(id) &&
        openTime.getTime() >= request.earliest &&
        state !== 'closedPart' &&
        state !== 'deleted' &&
        symbol === request.symbol &&
        volume.eq(request.volume) &&
        sideOf(type) === request.side,
    );
    const placed = fitting.length > rivals.open ? fitting[rivals.before] : undefined;
    return placed && { isDone: true, orderId: placed.id, order: placed };
  }
  const { type, orderId } = request;
  const order = records.find(({ id }) => id === orderId);
  if (!order) return { isDone: type !== 'modify', orderId };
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
  if (type === 'close') return { type, symbol, orderId, rest: readDecimal(json.rest) };
  if (type !== 'modify') throw new RequiredCastException(`${type} is no request for an order`);
  const { price, stopLoss, takeProfit } = json;
  return { type, symbol, orderId, price: readDecimal(price), stopLoss: readLevel(stopLoss), takeProfit: readLevel(takeProfit) };
}
