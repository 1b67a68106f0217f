import { type Decimal, max, parseDecimal, zero } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import {
  isAbove,
  type Level,
  marginOf,
  type OrderTerms,
  openingPrice,
  type Prices,
  pendingType,
  priceAt,
  profitOf,
  type Rate,
  referencePrice,
  type TradeCondition,
  type TradeOrderType,
} from '../model/orderRules';
import type { NewOrder } from '../model/tradingHub';
import { type LevelFrame, levelError, pendingPriceError, quantityError, type StopLossTakeProfitInputMode } from './fieldErrors';

export type ValidationField = 'quantity' | 'pendingPrice' | Level;

interface LevelInput {
  readonly text: string;
  readonly mode: StopLossTakeProfitInputMode;
}

/** What a person has entered for a new order, and the market and the account it meets. */
export interface OrderSetupState {
  readonly terms: OrderTerms;
  readonly tradeCondition: TradeCondition;
  readonly quantityText: string;
  /** The order waits for a price. */
  readonly priceConditionActive: boolean;
  readonly tradingPriceText: string;
  /** Until a person sets the price himself it keeps its distance from the market. */
  readonly isPriceSet: boolean;
  readonly takeProfit: LevelInput;
  readonly stopLoss: LevelInput;
  readonly prices: Prices | undefined;
  readonly rate: Rate | undefined;
  readonly leverage: number | undefined;
  readonly freeMargin: Decimal | undefined;
  readonly marketOpen: boolean;
  readonly connected: boolean;
  readonly accountEnabled: boolean;
  readonly progress: 'none' | 'sending' | 'unsure';
  /** Why the broker did not take the quantity. */
  readonly error: L10NMessage | undefined;
  /** The broker has refused the order for lack of money. */
  readonly isShortOfMoney: boolean;
}

export interface LevelValue {
  readonly price: Decimal | undefined;
  /** What the order wins or, negative, loses there. */
  readonly profit: Decimal | undefined;
}

/** Everything that follows from the entries. */
export interface OrderForm {
  readonly orderType: TradeOrderType;
  readonly openPrice: Decimal;
  readonly volume: Decimal;
  readonly margin: Decimal | undefined;
  readonly levels: Readonly<Record<Level, LevelValue>>;
  readonly errors: Readonly<Partial<Record<ValidationField, L10NMessage>>>;
  readonly canTrade: boolean;
  /** Undefined while a field is wrong. */
  readonly order: NewOrder | undefined;
}

const nothing: LevelValue = { price: undefined, profit: undefined };
const noPrices: Prices = { bid: zero, ask: zero };

export function levelValue(level: Level, { text, mode }: LevelInput, { side, price, volume, terms, rate }: LevelFrame): LevelValue {
  const value = parseDecimal(text);
  if (!value || !rate) return mode === 'price' && value ? { ...nothing, price: value } : nothing;
  if (mode === 'price') return { price: value, profit: profitOf(side, price, value, volume, terms.contract, rate) };
  const profit = level === 'stopLoss' ? value.abs().neg() : value;
  return { price: priceAt(side, price, profit, volume, terms, rate), profit };
}

/** Where a level may start: far enough that the market can move on a little before the order is sent. */
export function suggestedLevel(level: Level, { side, type, price, prices }: LevelFrame, terms: OrderTerms): Decimal {
  const away = terms.distance.times(2);
  const reference = referencePrice(type, price, prices, terms);
  return isAbove(side, level) ? reference.plus(away) : max(terms.tick, reference.minus(away));
}

export function frameOf(state: OrderSetupState): LevelFrame {
  const { tradeCondition: side, terms, prices = noPrices, rate } = state;
  const typed = state.priceConditionActive ? (parseDecimal(state.tradingPriceText) ?? zero) : undefined;
  const price = typed ?? openingPrice(side, prices);
  const type = typed ? pendingType(side, typed, prices) : side;
  return { side, type, price, prices, volume: parseDecimal(state.quantityText) ?? zero, terms, rate };
}

export function orderForm(state: OrderSetupState): OrderForm {
  const { terms, prices, rate, leverage, takeProfit, stopLoss } = state;
  const frame = frameOf(state);
  const { type, price, volume } = frame;
  const levels = { takeProfit: levelValue('takeProfit', takeProfit, frame), stopLoss: levelValue('stopLoss', stopLoss, frame) };
  const found: readonly (readonly [ValidationField, L10NMessage | undefined])[] = [
    ['quantity', state.error ?? quantityError(state.quantityText, terms)],
    ['pendingPrice', state.priceConditionActive && prices ? pendingPriceError(state.tradingPriceText, type, prices, terms) : undefined],
    ['takeProfit', prices && levelError('takeProfit', takeProfit.text, takeProfit.mode, frame)],
    ['stopLoss', prices && levelError('stopLoss', stopLoss.text, stopLoss.mode, frame)],
  ];
  const errors = Object.fromEntries(found.filter(([, error]) => error));
  const isValid = Object.keys(errors).length === 0;
  const isOpen = prices !== undefined && state.marketOpen && state.connected && state.accountEnabled;
  return {
    orderType: type,
    openPrice: price,
    volume,
    margin: prices && rate && leverage ? marginOf(price, volume, terms.contract, rate, leverage) : undefined,
    levels,
    errors,
    canTrade: isOpen && state.quantityText !== '' && state.progress === 'none',
    order: isValid
      ? {
          type,
          symbol: terms.symbol,
          volume,
          price: state.priceConditionActive ? price : undefined,
          stopLoss: levels.stopLoss.price,
          takeProfit: levels.takeProfit.price,
        }
      : undefined,
  };
}
