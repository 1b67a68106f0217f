import { type Decimal, parseDecimal } from '../../core/decimal';
import { isSameLevel, type Level, type TradeOrderType } from '../model/orderRules';
import type { NewOrder } from '../model/tradingHub';
import { type FieldError, levelError, pendingPriceError, quantityError } from './fieldErrors';
import { frameOf, type LevelValue, levelValue, type OrderEntries, type ValidationField } from './orderEntries';

/** Everything derived from the input. */
export interface CheckedOrder {
  readonly orderType: TradeOrderType;
  readonly openPrice: Decimal;
  /** Price from which the levels are measured. */
  readonly price: Decimal;
  readonly volume: Decimal;
  readonly levels: Readonly<Record<Level, LevelValue>>;
  readonly errors: Readonly<Partial<Record<ValidationField, FieldError>>>;
  /** Undefined if a field is invalid, or without a price to check it. */
  readonly order: NewOrder | undefined;
}

export function checkOrder(entries: OrderEntries): CheckedOrder {
  const { terms, opened, isPending, prices } = entries;
  const frame = frameOf(entries);
  const { type, openPrice, price, volume } = frame;
  const levels = {
    takeProfit: levelValue('takeProfit', entries.takeProfit, frame),
    stopLoss: levelValue('stopLoss', entries.stopLoss, frame),
  };

  const error = (level: Level): FieldError | undefined => {
    const { isOn, text, mode } = entries[level];
    // An unchanged level stays valid even if the market has come close to it: it is not sent again.
    const isKept = opened && !isPending && isSameLevel(parseDecimal(text), opened[level]);
    return isOn && prices && !isKept ? levelError(level, text, mode, frame) : undefined;
  };
  const found: readonly (readonly [ValidationField, FieldError | undefined])[] = [
    ['quantity', opened ? undefined : quantityError(entries.quantityText, terms)],
    ['pendingPrice', isPending && prices ? pendingPriceError(entries.pendingPriceText, type, prices, terms) : undefined],
    ['takeProfit', error('takeProfit')],
    ['stopLoss', error('stopLoss')],
  ];
  const errors = Object.fromEntries(found.filter(([, each]) => each));
  const wanted = (level: Level): Decimal | undefined => (entries[level].isOn ? levels[level].price : undefined);
  const order: NewOrder = {
    type,
    symbol: terms.symbol,
    volume,
    price: isPending ? price : undefined,
    stopLoss: wanted('stopLoss'),
    takeProfit: wanted('takeProfit'),
  };
  return {
    orderType: type,
    openPrice,
    price,
    volume,
    levels,
    errors,
    order: prices && Object.keys(errors).length === 0 ? order : undefined,
  };
}
