import { Big } from 'big.js';
import { type TradeType, tradeType } from './accounts';

const orderTypes = new Map<unknown, TradeType>([
  ['BUY', tradeType.buy],
  ['SELL', tradeType.sell],
  ['BUY_LIMIT', tradeType.buyLimit],
  ['SELL_LIMIT', tradeType.sellLimit],
  ['BUY_STOP', tradeType.buyStop],
  ['SELL_STOP', tradeType.sellStop],
]);

export interface Levels {
  readonly price: Big;
  /** 0 = none. */
  readonly stopLoss: Big;
  readonly takeProfit: Big;
}

export interface NewOrder extends Levels {
  readonly type: TradeType;
  readonly symbol: string;
  readonly lots: Big;
  readonly comment: string;
}

const longestComment = 255;

type Given = Readonly<Record<string, unknown>>;

const amount = (value: unknown): Big | undefined =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? new Big(value) : undefined;

export const orderId = ({ OrderId }: Given): number | undefined =>
  typeof OrderId === 'number' && Number.isInteger(OrderId) ? OrderId : undefined;

export const lots = ({ Volume }: Given): Big | undefined => amount(Volume);

export function levels({ Price, StopLoss, TakeProfit }: Given): Levels | undefined {
  const [price, stopLoss, takeProfit] = [amount(Price), amount(StopLoss), amount(TakeProfit)];
  return price && stopLoss && takeProfit && { price, stopLoss, takeProfit };
}

export function newOrder(given: Given): NewOrder | undefined {
  const type = orderTypes.get(given.OrderType);
  const volume = lots(given);
  const prices = levels(given);
  if (type === undefined || !volume || !prices || typeof given.Symbol !== 'string' || typeof given.Comment !== 'string') return undefined;
  // Limited, because every list of orders repeats the comment.
  if (given.Comment.length > longestComment) return undefined;
  if (type > tradeType.sell && prices.price.eq(0)) return undefined;
  return { type, symbol: given.Symbol, lots: volume, comment: given.Comment, ...prices };
}
