import type { TradingAccount } from '../../accounts/model/account';
import { accountLabel } from '../../accounts/model/accountText';
import { max, round } from '../../core/decimal';
import { formatNumber, formatPrice } from '../../l10n/money';
import type { MessageKey, TextsInUse } from '../../l10n/texts';
import type { OrderOutcome, OrderRequest } from '../model/orderRequest';
import { isPendingType, type Level } from '../model/orderRules';
import type { TradingSymbol } from '../model/symbols/symbol';
import type { TradeRecord } from '../model/tradingHub';
import type { CheckedOrder } from './checkOrder';

type Translate = TextsInUse['t'];

export const levelNames = {
  takeProfit: 'transaction_full_setting_take_profit_field_label',
  stopLoss: 'transaction_full_setting_stop_loss_field_label',
} as const satisfies Record<Level, MessageKey>;

type Priced = Pick<TradingSymbol, 'currency'>;

/** Message for a placed order. */
export function placedText(order: TradeRecord, symbol: Priced | undefined, account: TradingAccount, t: Translate): string {
  return `${resultText(order, symbol, t)}\n${accountLabel(account, t)}`;
}

function resultText({ type, volume, symbol, price, digits }: TradeRecord, priced: Priced | undefined, t: Translate): string {
  if (isPendingType(type)) return t('transaction_full_success_placed_message');
  const sign = priced?.currency === 'USD' ? '$' : '';
  const args = { qtty: formatNumber(volume), ticker: symbol, execution_price: `${sign}${formatPrice(price, digits ?? 5)}` };
  return type === 'buy' ? t('transaction_full_success_bought_message', args) : t('transaction_full_success_sold_message', args);
}

/** Message for an order that no longer exists. */
export const endedText = ({ type }: TradeRecord, t: Translate): string =>
  t(isPendingType(type) ? 'order_canceled_successfully' : 'trade_close_successfully');

/** Message for an order that was closed, deleted or changed. */
export function doneText(request: OrderRequest, { isDone, order }: OrderOutcome, t: Translate): string {
  const { type, symbol } = request;
  if (type === 'modify') return t('order_modified');
  if (type === 'close' && order) {
    // Another device may have closed more since.
    const closed = request.volume.minus(max(order.volume, request.rest));
    if (closed.gt(0)) return t('trade_partly_closed', { symbol, closed: formatNumber(closed), rest: formatNumber(order.volume) });
  }
  // A pending order may have been filled and closed before its deletion.
  return t(type === 'remove' && isDone ? 'order_canceled_successfully' : 'trade_close_successfully');
}

const requestNames = { remove: 'order_title_cancel', close: 'order_title_close', modify: 'edit_order' } as const;

/** Name of a request that is under way. */
export function requestName(request: OrderRequest, t: Translate): string {
  const { symbol } = request;
  if (request.type !== 'place') return t(requestNames[request.type], { symbol });
  return t(request.side === 'buy' ? 'order_title_buy' : 'order_title_sell', { symbol });
}

export function confirmText({ orderType, openPrice }: CheckedOrder, digits: number, t: Translate): string {
  const value = openPrice.gt(0) ? formatPrice(round(openPrice, digits, 'up'), digits) : '–';
  switch (orderType) {
    case 'buy':
      return t('trading_order_confirm_buy_button_caption', { value });
    case 'sell':
      return t('trading_order_confirm_sell_button_caption', { value });
    case 'buyLimit':
    case 'sellLimit':
      return t('transaction_full_place_limit_order_action_button');
    case 'buyStop':
    case 'sellStop':
      return t('transaction_full_place_stop_order_action_button');
  }
}
