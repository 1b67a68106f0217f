import { type Decimal, parseDecimal } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import { formatNumber } from '../../l10n/money';
import type { MessageKey } from '../../l10n/texts';
import {
  type Bounds,
  fitsStep,
  isAbove,
  type Level,
  moneyBounds,
  nearestLevel,
  type OrderTerms,
  type Prices,
  pendingBounds,
  type Rate,
  referencePrice,
  type TradeCondition,
  type TradeOrderType,
} from '../model/orderRules';

/** How a stop loss or take profit is typed: as the price itself or as what it would win or lose. */
export type StopLossTakeProfitInputMode = 'price' | 'usd';

const say = (l10NKey: MessageKey, value?: Decimal): L10NMessage => ({
  l10NKey,
  defaultValue: '',
  ...(value && { args: [formatNumber(value)] }),
});

interface BoundTexts {
  readonly min?: MessageKey;
  readonly max?: MessageKey;
}

function outside(value: Decimal, bounds: Bounds, texts: BoundTexts): L10NMessage | undefined {
  if (bounds.max && texts.max && value.gt(bounds.max)) return say(texts.max, bounds.max);
  if (bounds.min && texts.min && value.lt(bounds.min)) return say(texts.min, bounds.min);
  return undefined;
}

const badVolume = 'TradeApi_EPlaceOrderResponseStatus_ErrorBadVolume';

export function quantityError(text: string, terms: OrderTerms): L10NMessage | undefined {
  const value = parseDecimal(text);
  if (!value) return say('trading_order_quantity_required_error');
  return (
    outside(
      value,
      { min: terms.lotMin, max: terms.lotMax },
      { min: 'transaction_full_trading_quantities_min_error', max: 'transaction_full_trading_quantities_max_error' },
    ) ?? (fitsStep(value, terms) ? undefined : say(badVolume))
  );
}

/** How much of a trade is closed. What stays open must be a volume that could be opened. */
export function closeVolumeError(text: string, volume: Decimal, terms: Pick<OrderTerms, 'lotMin' | 'lotStep'>): L10NMessage | undefined {
  const value = parseDecimal(text);
  if (!value) return say('transaction_full_trading_price_field_required_error');
  if (value.lt(terms.lotMin) && !value.eq(volume)) return say('validation_error_greater_than_or_equal_restriction', terms.lotMin);
  if (value.gt(volume)) return say('portfolio_close_trade_quantities_field_less_then_value_error', volume);
  if (value.eq(volume)) return undefined;
  const rest = volume.minus(value);
  return fitsStep(value, terms) && rest.gte(terms.lotMin) ? undefined : say('TradeApi_ECloseOrderResponseStatus_ErrorBadVolume');
}

const pendingTexts: Readonly<Record<TradeOrderType, BoundTexts>> = {
  buy: {},
  sell: {},
  buyLimit: { max: 'transaction_full_setting_trading_price_field_buy_max_error' },
  buyStop: { min: 'transaction_full_setting_trading_price_field_buy_min_error' },
  sellLimit: { min: 'transaction_full_setting_trading_price_field_sell_min_error' },
  sellStop: { max: 'transaction_full_setting_trading_price_field_sell_max_error' },
};

export function pendingPriceError(text: string, type: TradeOrderType, prices: Prices, terms: OrderTerms): L10NMessage | undefined {
  const value = parseDecimal(text);
  if (!value) return say('transaction_full_trading_price_field_required_error');
  if (value.eq(0)) return say('trading_order_price_field_zero_error');
  return outside(value, pendingBounds(type, prices, terms), pendingTexts[type]);
}

interface LevelTexts extends BoundTexts {
  readonly zero: MessageKey;
}

const unreadable: Readonly<Record<Level, MessageKey>> = {
  takeProfit: 'transaction_full_setting_take_profit_field_required_error',
  stopLoss: 'transaction_full_setting_stop_loss_field_required_error',
};

const levelTexts: Readonly<Record<StopLossTakeProfitInputMode, Readonly<Record<Level, Readonly<Record<TradeCondition, LevelTexts>>>>>> = {
  price: {
    takeProfit: {
      buy: {
        zero: 'transaction_full_setting_take_profit_field_buy_zero_error',
        min: 'transaction_full_setting_take_profit_field_buy_min_error',
      },
      sell: {
        zero: 'transaction_full_setting_take_profit_field_sell_zero_error',
        max: 'transaction_full_setting_take_profit_field_sell_max_error',
      },
    },
    stopLoss: {
      buy: {
        zero: 'transaction_full_setting_stop_loss_field_buy_zero_error',
        max: 'transaction_full_setting_stop_loss_field_buy_max_error',
      },
      sell: {
        zero: 'transaction_full_setting_stop_loss_field_sell_zero_error',
        min: 'transaction_full_setting_stop_loss_field_sell_min_error',
      },
    },
  },
  usd: {
    takeProfit: {
      buy: { zero: 'trading_order_profit_field_buy_zero_error', min: 'trading_order_profit_field_buy_min_error' },
      sell: {
        zero: 'trading_order_profit_field_sell_zero_error',
        min: 'trading_order_profit_field_sell_min_error',
        max: 'trading_order_profit_field_sell_max_error',
      },
    },
    stopLoss: {
      buy: {
        zero: 'trading_order_loss_field_buy_zero_error',
        min: 'trading_order_loss_field_buy_min_error',
        max: 'trading_order_loss_field_buy_max_error',
      },
      sell: { zero: 'trading_order_loss_field_sell_zero_error', min: 'trading_order_loss_field_sell_min_error' },
    },
  },
};

/** What a stop loss or take profit is measured against. */
export interface LevelFrame {
  readonly side: TradeCondition;
  readonly type: TradeOrderType;
  /** The price that the order opens at, or has opened at. */
  readonly price: Decimal;
  readonly prices: Prices;
  readonly volume: Decimal;
  readonly terms: OrderTerms;
  /** Undefined while no price tells what the instrument's currency is worth. */
  readonly rate: Rate | undefined;
}

/** An empty field means that there is none. */
export function levelError(level: Level, text: string, mode: StopLossTakeProfitInputMode, frame: LevelFrame): L10NMessage | undefined {
  if (text === '') return undefined;
  const { side, type, price, prices, volume, terms, rate } = frame;
  const texts = levelTexts[mode][level][side];
  const value = parseDecimal(text);
  if (!value) return say(unreadable[level]);
  if (value.eq(0)) return say(texts.zero);
  const nearest = nearestLevel(side, level, referencePrice(type, price, prices, terms), terms);
  if (mode === 'price') return outside(value, isAbove(side, level) ? { min: nearest } : { max: nearest }, texts);
  if (!rate) return say('TradeApi_EPlaceOrderResponseStatus_ErrorSymbolPriceNotExist');
  return outside(value, moneyBounds(side, level, price, nearest, volume, terms, rate), texts);
}
