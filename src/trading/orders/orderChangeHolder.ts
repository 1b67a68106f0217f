import { combineLatest, debounceTime, distinctUntilChanged, filter, map, take } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import { type Decimal, parseDecimal, zero } from '../../core/decimal';
import { isEqual } from '../../core/equality';
import { type AppException, type L10NMessage, mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/logger';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { MarketStatus } from '../model/marketStatus';
import type { OrderActions } from '../model/orderActions';
import {
  closingPrice,
  isPendingType,
  type Level,
  type OrderTerms,
  type Prices,
  type Rate,
  rateOf,
  sideOf,
  stepped,
  type TradeOrderType,
  typedNumber,
} from '../model/orderRules';
import type { OrdersStore } from '../model/ordersStore';
import { bidOf, priceStream } from '../model/priceStream';
import type { QuoteBook } from '../model/quoteBook';
import type { TradeRecord } from '../model/tradingHub';
import { type LevelFrame, levelError, pendingPriceError } from './fieldErrors';
import { type LevelValue, levelValue, suggestedLevel, type ValidationField } from './orderForm';

type OrderEditEvent =
  | { readonly type: 'SymbolUpdatedOrderEditEvent'; readonly prices: Prices | undefined }
  | { readonly type: 'MarketOpenChangedOrderEditEvent'; readonly isOpen: boolean }
  | { readonly type: 'OrderRemovedOrderEditEvent' | 'OrderTypeChangedOrderEditEvent' }
  | { readonly type: 'OrderUpdatedOrderEditEvent'; readonly order: TradeRecord }
  | { readonly type: 'TradingPriceChangedOrderEditEvent'; readonly text: string }
  | { readonly type: 'TradingPriceAdjustOrderEditEvent'; readonly step: Decimal }
  | { readonly type: 'LevelChangedOrderEditEvent'; readonly level: Level; readonly text: string }
  | { readonly type: 'LevelAdjustOrderEditEvent'; readonly level: Level; readonly step: Decimal }
  | { readonly type: 'LevelActiveChangedOrderEditEvent'; readonly level: Level; readonly isOn: boolean }
  | { readonly type: 'EditButtonOrderEditEvent' };

interface LevelSwitch {
  readonly isOn: boolean;
  readonly text: string;
}

interface OrderEditData {
  readonly order: TradeRecord;
  readonly prices: Prices | undefined;
  readonly rate: Rate | undefined;
  readonly isMarketOpen: boolean;
  readonly priceText: string;
  readonly takeProfit: LevelSwitch;
  readonly stopLoss: LevelSwitch;
}

interface OrderEditForm {
  readonly isPending: boolean;
  readonly levels: Readonly<Record<Level, LevelValue>>;
  /** Where the levels are measured from: the order's own price, or the one that an open trade would be closed at. */
  readonly from: Decimal;
  readonly errors: Readonly<Partial<Record<ValidationField, L10NMessage>>>;
  /** Something differs from what the broker has. */
  readonly isChanged: boolean;
  /** Without a price nothing can be checked: an emptied stop loss would be taken away. */
  readonly canModify: boolean;
  readonly wanted: { readonly price: Decimal; readonly stopLoss: Decimal | undefined; readonly takeProfit: Decimal | undefined };
}

const noPrices: Prices = { bid: zero, ask: zero };
const isSame = (a: Decimal | undefined, b: Decimal | undefined): boolean => (a ?? zero).eq(b ?? zero);

/** An open trade's levels only have to lie on their side of the price that it would be closed at. */
function frameOf({ order, prices = noPrices, rate, priceText }: OrderEditData, terms: OrderTerms): LevelFrame {
  const side = sideOf(order.type) ?? 'buy';
  const { volume } = order;
  if (isPendingType(order.type)) {
    return { side, type: order.type as TradeOrderType, price: parseDecimal(priceText) ?? zero, prices, volume, terms, rate };
  }
  return { side, type: side, price: closingPrice(side, prices), prices, volume, terms: { ...terms, distance: terms.tick }, rate };
}

export function orderEditForm(data: OrderEditData, terms: OrderTerms): OrderEditForm {
  const { order, prices, priceText } = data;
  const isPending = isPendingType(order.type);
  const frame = frameOf(data, terms);
  // What a level of an open trade brings is counted from its opening.
  const opened = isPending ? frame : { ...frame, price: order.price };
  const value = (level: Level): LevelValue => levelValue(level, { text: data[level].text, mode: 'price' }, opened);
  const error = (level: Level): L10NMessage | undefined => {
    const { isOn, text } = data[level];
    if (!isOn || !prices || (!isPending && isSame(parseDecimal(text), order[level]))) return undefined;
    // A level that is switched on must say where it is.
    return levelError(level, text || '.', 'price', frame);
  };
  const price = isPending ? (parseDecimal(priceText) ?? zero) : order.price;
  const wanted = {
    price,
    stopLoss: data.stopLoss.isOn ? parseDecimal(data.stopLoss.text) : undefined,
    takeProfit: data.takeProfit.isOn ? parseDecimal(data.takeProfit.text) : undefined,
  };
  const found: readonly (readonly [ValidationField, L10NMessage | undefined])[] = [
    ['pendingPrice', isPending && prices ? pendingPriceError(priceText, frame.type, prices, terms) : undefined],
    ['takeProfit', error('takeProfit')],
    ['stopLoss', error('stopLoss')],
  ];
  const errors = Object.fromEntries(found.filter(([, each]) => each));
  const isChanged =
    !wanted.price.eq(order.price) || !isSame(wanted.stopLoss, order.stopLoss) || !isSame(wanted.takeProfit, order.takeProfit);
  return {
    isPending,
    levels: { takeProfit: value('takeProfit'), stopLoss: value('stopLoss') },
    from: frame.price,
    errors,
    isChanged,
    canModify: isChanged && Object.keys(errors).length === 0 && prices !== undefined && data.isMarketOpen,
    wanted,
  };
}

interface OrderEditReports {
  onModified(): void;
  /** Closed, deleted or filled while the page was open. */
  onGone(): void;
  onUnsure(): void;
  onFailure(failure: AppException): void;
}

interface OrderEditSources {
  readonly account: TradingAccount;
  readonly order: TradeRecord;
  readonly terms: OrderTerms;
  readonly orders: Pick<OrdersStore, 'states' | 'isLive' | 'find' | 'accountId'>;
  readonly marketStatus: Pick<MarketStatus, 'of'>;
  readonly quotes: Pick<QuoteBook, 'read' | 'subscribe'>;
  readonly actions: Pick<OrderActions, 'modify' | 'busy'>;
  readonly reports: OrderEditReports;
  readonly log: Logger;
}

function levelOf(value: Decimal | undefined, { digits }: OrderTerms): LevelSwitch {
  return value?.gt(0) ? { isOn: true, text: value.toFixed(digits) } : { isOn: false, text: '' };
}

/** The fields as the broker has them. */
const fieldsOf = (order: TradeRecord, terms: OrderTerms): Pick<OrderEditData, 'priceText' | Level> => ({
  priceText: order.price.toFixed(terms.digits),
  takeProfit: levelOf(order.takeProfit, terms),
  stopLoss: levelOf(order.stopLoss, terms),
});

/** The levels of one open trade, or those and the price of one pending order. */
export class OrderChangeHolder extends StateHolder<OrderEditEvent, OrderEditData, OrderEditSources> {
  protected readonly name = 'OrderEdit';
  #isOver = false;

  constructor(sources: OrderEditSources) {
    const { account, order, terms, orders, marketStatus, quotes, actions } = sources;
    const data: OrderEditData = {
      order,
      prices: undefined,
      rate: undefined,
      isMarketOpen: false,
      ...fieldsOf(order, terms),
    };
    super(sources, { data });
    this.follow(priceStream(quotes, order.symbol), (prices) => ({ type: 'SymbolUpdatedOrderEditEvent', prices }));
    this.follow(marketStatus.of(order.symbol), (market) => ({ type: 'MarketOpenChangedOrderEditEvent', isOpen: market?.isOpen ?? false }));
    const updated = orders.states.pipe(
      map(({ data: held }) => (held?.accountId === account.id ? orders.find(order.id) : undefined)),
      filter((record) => record?.type === order.type),
      distinctUntilChanged(),
    );
    this.follow(updated, (record = order) => ({ type: 'OrderUpdatedOrderEditEvent', order: record }));
    // Only a list as fresh as the market says that an order is gone, and not while the person is ending it himself.
    const otherwise = combineLatest([orders.states, orders.isLive, actions.busy]).pipe(
      debounceTime(0),
      filter(([, isLive, busy]) => isLive && orders.accountId === account.id && !busy.has(order.id)),
      map(() => orders.find(order.id)?.type),
      filter((type) => type !== order.type),
      take(1),
    );
    this.follow(otherwise, (type) => ({ type: type === undefined ? 'OrderRemovedOrderEditEvent' : 'OrderTypeChangedOrderEditEvent' }));
  }

  /** What happens to the order now is the person's own doing. */
  finish(): void {
    this.#isOver = true;
  }

  protected readonly handlers: Handlers<OrderEditEvent> = {
    SymbolUpdatedOrderEditEvent: ({ prices }) => {
      const { order, account, quotes } = this.services;
      this.changeData({ prices, rate: rateOf(order.symbol, account.currency, bidOf(quotes)) });
    },
    MarketOpenChangedOrderEditEvent: ({ isOpen }) => this.changeData({ isMarketOpen: isOpen }),
    /** Changed on another device, closed in part: what the person has not touched follows, so that no change sends old levels back. */
    OrderUpdatedOrderEditEvent: ({ order }) => {
      const { data } = this.state;
      if (!data || data.order === order) return;
      const before = fieldsOf(data.order, this.services.terms);
      const now = fieldsOf(order, this.services.terms);
      this.changeData({
        order,
        priceText: data.priceText === before.priceText ? now.priceText : data.priceText,
        takeProfit: isEqual(data.takeProfit, before.takeProfit) ? now.takeProfit : data.takeProfit,
        stopLoss: isEqual(data.stopLoss, before.stopLoss) ? now.stopLoss : data.stopLoss,
      });
    },
    OrderRemovedOrderEditEvent: () => this.#end(),
    OrderTypeChangedOrderEditEvent: () => this.#end(),

    TradingPriceChangedOrderEditEvent: ({ text }) => this.changeData({ priceText: typedNumber(text, this.services.terms.digits) }),
    TradingPriceAdjustOrderEditEvent: ({ step }) => {
      const { data } = this.state;
      if (data) this.changeData({ priceText: stepped(data.priceText, step).toFixed(this.services.terms.digits) });
    },
    LevelChangedOrderEditEvent: ({ level, text }) => this.#setLevel(level, { text: typedNumber(text, this.services.terms.digits) }),
    LevelAdjustOrderEditEvent: ({ level, step }) => {
      const text = this.state.data?.[level].text ?? '';
      this.#setLevel(level, { text: stepped(text, step).toFixed(this.services.terms.digits) });
    },
    LevelActiveChangedOrderEditEvent: ({ level, isOn }) => {
      const { data } = this.state;
      if (!data) return;
      const { terms } = this.services;
      const start = data.prices ? suggestedLevel(level, frameOf(data, terms), terms).toFixed(terms.digits) : '';
      this.#setLevel(level, { isOn, text: data[level].text || start });
    },

    EditButtonOrderEditEvent: async () => {
      const { account, order, terms, actions, reports, log } = this.services;
      const { data } = this.state;
      if (!data || this.#isOver) return;
      const { canModify, wanted } = orderEditForm(data, terms);
      if (!canModify) return;
      try {
        const isDone = await actions.modify(account.id, { orderId: order.id, ...wanted }, () => reports.onUnsure());
        if (!isDone) return;
        this.finish();
        reports.onModified();
      } catch (error) {
        log.exception('The order was not changed', error, 'EditButtonOrderEditEvent');
        reports.onFailure(mapErrorToFailure(error));
      }
    },
  };

  #setLevel(level: Level, change: Partial<LevelSwitch>): void {
    const { data } = this.state;
    if (data) this.changeData({ [level]: { ...data[level], ...change } });
  }

  #end(): void {
    if (this.#isOver) return;
    this.#isOver = true;
    this.services.reports.onGone();
  }
}
