import { type Decimal, decimal, digitsOf, parseDecimal } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import { formatMoney, formatNumber, formatPrice } from '../../l10n/money';
import type { MessageKey } from '../../l10n/texts';
import {
  type Bounds,
  fitsStep,
  isAbove,
  type Level,
  moneyBounds,
  nearestLevel,
  type OrderTerms,
  onTick,
  type Prices,
  pendingBounds,
  referencePrice,
  type Side,
  type TradeOrderType,
  volumeDigits,
} from '../model/orderRules';
import type { Rate } from '../model/symbols/conversion';

/** Levels are typed as a price, or as the amount to win or lose: `usd` stands for the account's currency, whichever it is. */
export type StopLossTakeProfitInputMode = 'price' | 'usd';

export interface FieldError extends L10NMessage {
  /** Further digits may make it valid, so no error is shown while typing. */
  readonly isUnfinished: boolean;
}

const maxDigits = 9;

/** Whether appending digits can bring a number into the range. */
function mayBecome(text: string, bounds: Bounds, digits: number): boolean {
  const { min, max } = bounds;
  const [whole = '', decimals] = text.replace(/[^\d.,]/g, '').split(/[.,]/);
  const meets = (start: Decimal, width: Decimal): boolean => !(max && start.gt(max)) && !(min && start.plus(width).lte(min));
  if (decimals !== undefined) {
    // "2,3" may continue as "2,330".
    const mayGroup = digits < 3 && decimals.length < 3 && /^[1-9]\d{0,2}$/.test(whole);
    if (mayGroup && mayBecome(whole + decimals, bounds, digits)) return true;
    return decimals.length < digits && meets(decimal(`${whole || 0}.${decimals || 0}`), decimal(`1e-${decimals.length}`));
  }
  if (Number(whole) === 0) return true;
  for (let more = 0; whole.length + more <= maxDigits; more++) {
    if (meets(decimal(`${whole}e${more}`), decimal(`1e${more}`))) return true;
  }
  return false;
}

interface RuleTexts {
  readonly missing: MessageKey;
  readonly zero?: MessageKey;
  readonly min?: MessageKey;
  readonly max?: MessageKey;
}

interface Rule {
  readonly bounds: Bounds;
  readonly texts: RuleTexts;
  readonly digits: number;
  readonly write: (bound: Decimal) => string;
  /** An additional rule for numbers within the range. */
  readonly fits?: (value: Decimal) => boolean;
  readonly misfit?: MessageKey;
}

function check(text: string, { bounds, texts, digits, write, fits, misfit }: Rule): FieldError | undefined {
  const value = parseDecimal(text);
  const say = (l10NKey: MessageKey, bound?: Decimal): FieldError => ({
    l10NKey,
    defaultValue: '',
    ...(bound && { args: [write(bound)] }),
    isUnfinished: mayBecome(text, bounds, digits),
  });
  if (!value) return say(/\d/.test(text) ? 'validation_error_invalid_value' : texts.missing);
  if (texts.zero && value.eq(0)) return say(texts.zero);
  if (bounds.max && texts.max && value.gt(bounds.max)) return say(texts.max, bounds.max);
  if (bounds.min && texts.min && value.lt(bounds.min)) return say(texts.min, bounds.min);
  if (misfit && fits && !fits(value)) return say(misfit);
  return digitsOf(value) > digits ? say('validation_error_invalid_value') : undefined;
}

export const quantityError = (text: string, terms: OrderTerms): FieldError | undefined =>
  check(text, {
    bounds: { min: terms.lotMin, max: terms.lotMax },
    texts: {
      missing: 'trading_order_quantity_required_error',
      min: 'transaction_full_trading_quantities_min_error',
      max: 'transaction_full_trading_quantities_max_error',
    },
    digits: volumeDigits(terms),
    write: formatNumber,
    fits: (value) => fitsStep(value, terms),
    misfit: 'TradeApi_EPlaceOrderResponseStatus_ErrorBadVolume',
  });

/** Checks the volume to close. What stays open must be a valid volume; closing everything is always allowed. */
export function closeVolumeError(text: string, volume: Decimal, terms: Pick<OrderTerms, 'lotMin' | 'lotStep'>): FieldError | undefined {
  if (parseDecimal(text)?.eq(volume)) return undefined;
  return check(text, {
    bounds: { min: terms.lotMin, max: volume },
    texts: {
      missing: 'transaction_full_trading_price_field_required_error',
      min: 'validation_error_greater_than_or_equal_restriction',
      max: 'portfolio_close_trade_quantities_field_less_then_value_error',
    },
    digits: digitsOf(terms.lotStep),
    write: formatNumber,
    fits: (value) => fitsStep(value, terms) && volume.minus(value).gte(terms.lotMin),
    misfit: 'TradeApi_ECloseOrderResponseStatus_ErrorBadVolume',
  });
}

/** Also checks that the price is a multiple of the tick. */
function checkPrice(text: string, bounds: Bounds, texts: RuleTexts, terms: OrderTerms): FieldError | undefined {
  const { digits, tick } = terms;
  const write = (price: Decimal): string => formatPrice(price, digits);
  const error = check(text, { bounds, texts, digits, write });
  const price = parseDecimal(text);
  if (error || !price || price.mod(tick).eq(0)) return error;
  const args = [formatNumber(tick), write(onTick(price, terms))];
  return { l10NKey: 'order_price_step_error', defaultValue: '', args, isUnfinished: mayBecome(text, bounds, digits) };
}

const pendingTexts: Readonly<Record<TradeOrderType, Pick<RuleTexts, 'min' | 'max'>>> = {
  buy: {},
  sell: {},
  buyLimit: { max: 'transaction_full_setting_trading_price_field_buy_max_error' },
  buyStop: { min: 'transaction_full_setting_trading_price_field_buy_min_error' },
  sellLimit: { min: 'transaction_full_setting_trading_price_field_sell_min_error' },
  sellStop: { max: 'transaction_full_setting_trading_price_field_sell_max_error' },
};

export const pendingPriceError = (text: string, type: TradeOrderType, prices: Prices, terms: OrderTerms): FieldError | undefined =>
  checkPrice(
    text,
    pendingBounds(type, prices, terms),
    {
      missing: 'transaction_full_trading_price_field_required_error',
      zero: 'trading_order_price_field_zero_error',
      ...pendingTexts[type],
    },
    terms,
  );

type LevelTexts = Omit<RuleTexts, 'missing'>;

const unreadable: Readonly<Record<Level, MessageKey>> = {
  takeProfit: 'transaction_full_setting_take_profit_field_required_error',
  stopLoss: 'transaction_full_setting_stop_loss_field_required_error',
};

const levelTexts: Readonly<Record<StopLossTakeProfitInputMode, Readonly<Record<Level, Readonly<Record<Side, LevelTexts>>>>>> = {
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

/** What levels are checked against. */
export interface LevelFrame {
  readonly side: Side;
  readonly type: TradeOrderType;
  /** Levels lie on different sides of this price: the opening price, or the closing price of an open trade. */
  readonly price: Decimal;
  /** Price from which profits are calculated. */
  readonly openPrice: Decimal;
  readonly prices: Prices;
  /** Between `price` and the one at which the trade will be closed. */
  readonly spread: Decimal;
  readonly volume: Decimal;
  readonly terms: OrderTerms;
  /** Undefined without a price for the instrument's currency. */
  readonly rate: Rate | undefined;
}

/** Price from which a level is measured. A stop loss is hit at the closing price: between bid and ask it would close the trade at once. */
export function levelReference(level: Level, { side, type, price, prices, spread, terms }: LevelFrame): Decimal {
  const reference = referencePrice(type, price, prices, terms);
  if (level === 'takeProfit') return reference;
  return side === 'buy' ? reference.minus(spread) : reference.plus(spread);
}

export function levelError(level: Level, text: string, mode: StopLossTakeProfitInputMode, frame: LevelFrame): FieldError | undefined {
  const { side, openPrice, volume, terms, rate } = frame;
  const texts = { missing: unreadable[level], ...levelTexts[mode][level][side] };
  const nearest = nearestLevel(side, level, levelReference(level, frame), terms);
  if (mode === 'price') return checkPrice(text, isAbove(side, level) ? { min: nearest } : { max: nearest }, texts, terms);
  if (rate) {
    const bounds = moneyBounds(side, level, openPrice, nearest, volume, terms, rate);
    return check(text, { bounds, texts, digits: rate.digits, write: (bound) => formatMoney(bound, { digits: rate.digits }) });
  }
  return { l10NKey: 'TradeApi_EPlaceOrderResponseStatus_ErrorSymbolPriceNotExist', defaultValue: '', isUnfinished: false };
}
