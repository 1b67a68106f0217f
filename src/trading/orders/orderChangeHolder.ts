import { combineLatest, debounceTime, distinctUntilChanged, filter, map, take } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import { type Decimal, parseDecimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { keysOf } from '../../core/keysOf';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { type OrderActions, orderKey } from '../model/orderActions';
import { isPendingType, isSameLevel, type Level, type OrderTerms, type Prices, sideOf } from '../model/orderRules';
import type { OrdersStore } from '../model/ordersStore';
import { bidOf, priceStream } from '../model/priceStream';
import type { QuoteBook } from '../model/quotes/quoteBook';
import { rateOf } from '../model/symbols/conversion';
import type { MarketStatus } from '../model/symbols/marketStatus';
import type { OrderChange, TradeRecord } from '../model/tradingHub';
import { checkOrder } from './checkOrder';
import { type LevelInput, type OrderEntries, stepIn, switchLevel, typeInto } from './orderEntries';

type OrderChangeEvent =
  | { readonly type: 'QuoteChanged'; readonly prices: Prices | undefined }
  | { readonly type: 'MarketClosedOrOpened'; readonly marketOpen: boolean }
  | { readonly type: 'OrderDeleted' | 'OrderTypeChanged' | 'RecordChanged'; readonly order: TradeRecord }
  | {
      readonly type: 'TradingPriceChanged' | 'StopLossChanged' | 'TakeProfitChanged';
      readonly text: string;
    }
  | { readonly type: 'Stepped'; readonly field: 'pendingPrice' | Level; readonly isUp: boolean; readonly count: number }
  | { readonly type: 'StopLossActiveChanged' | 'TakeProfitActiveChanged'; readonly isOn: boolean }
  | { readonly type: 'EditButton' | 'EditButtonTradeEditEvent' };

interface OrderChangeReports {
  onModified(): void;
  /** Closed or deleted while the page was open. `last`: its record in the history. */
  onGone(last: TradeRecord): void;
  /** The pending order has become a trade. */
  onFilled(trade: TradeRecord): void;
}

export type ChangeableFields = Pick<OrderEntries, 'pendingPriceText' | Level>;

interface Services {
  readonly account: TradingAccount;
  readonly order: TradeRecord;
  readonly terms: OrderTerms;
  /** Fields that the user had changed when they left the page. */
  readonly draft?: Partial<ChangeableFields> | undefined;
  readonly orders: Pick<OrdersStore, 'states' | 'find' | 'accountId'>;
  readonly marketStatus: Pick<MarketStatus, 'of'>;
  readonly quotes: Pick<QuoteBook, 'read' | 'subscribe'>;
  readonly actions: Pick<OrderActions, 'modify' | 'running' | 'ended'>;
  readonly reports: OrderChangeReports;
  readonly log: Logger;
}

const levelOf = (value: Decimal | undefined, { digits }: OrderTerms): LevelInput =>
  value?.gt(0) ? { isOn: true, text: value.toFixed(digits), mode: 'price' } : { isOn: false, text: '', mode: 'price' };

/** Field values as the broker has them. */
const fieldsOf = (order: TradeRecord, terms: OrderTerms): ChangeableFields => ({
  pendingPriceText: order.price.toFixed(terms.digits),
  takeProfit: levelOf(order.takeProfit, terms),
  stopLoss: levelOf(order.stopLoss, terms),
});

/** What a level says while it is off does not count. */
const textOf = (field: string | LevelInput): string => (typeof field === 'string' ? field : field.isOn ? field.text : 'off');

/** The same for "1.3" and "1.30000". */
const meaningOf = (field: string | LevelInput): string => parseDecimal(textOf(field))?.toString() ?? textOf(field);

/** An untouched field takes the broker's new value. One that was typed stays, also as "1.3" for "1.30000": the user may be typing on. */
const follow = <Field extends string | LevelInput>(field: Field, before: Field, now: Field): Field =>
  textOf(field) === textOf(before) && textOf(before) !== textOf(now) ? now : field;

/** The fields that differ from the broker's values, valid or not. */
export function touchedFields(entries: OrderEntries): Partial<ChangeableFields> | undefined {
  if (!entries.opened) return undefined;
  const before = fieldsOf(entries.opened, entries.terms);
  const touched = keysOf(before).filter((name) => meaningOf(entries[name]) !== meaningOf(before[name]));
  return touched.length > 0 ? Object.fromEntries(touched.map((name) => [name, entries[name]])) : undefined;
}

/** The change to send; undefined if nothing differs or a field is invalid. */
export function changeOf(entries: OrderEntries): OrderChange | undefined {
  const { order } = checkOrder(entries);
  const { opened } = entries;
  if (!order || !opened) return undefined;
  const { price = opened.price, stopLoss, takeProfit } = order;
  const isAsItWas = price.eq(opened.price) && isSameLevel(stopLoss, opened.stopLoss) && isSameLevel(takeProfit, opened.takeProfit);
  return isAsItWas ? undefined : { orderId: opened.id, price, stopLoss, takeProfit };
}

/** Levels of an open trade, or levels and price of a pending order. */
export class OrderChangeHolder extends StateHolder<OrderChangeEvent, OrderEntries, Services> {
  protected readonly name = 'OrderEdit';
  protected override readonly eventSuffix = 'OrderEditEvent';
  #isOver = false;

  constructor(services: Services) {
    const { account, order, terms, draft, orders, marketStatus, quotes, actions } = services;
    const data: OrderEntries = {
      terms,
      side: sideOf(order.type) ?? 'buy',
      opened: order,
      quantityText: order.volume.toString(),
      isPending: isPendingType(order.type),
      prices: undefined,
      rate: undefined,
      marketOpen: false,
      ...fieldsOf(order, terms),
      ...draft,
    };
    super(services, { data });
    this.follow(priceStream(quotes, order.symbol), (prices) => ({ type: 'QuoteChanged', prices }));
    this.follow(marketStatus.of(order.symbol), (market) => ({
      type: 'MarketClosedOrOpened',
      // If the hours are unknown, the broker decides.
      marketOpen: market?.isOpen ?? true,
    }));
    const present = orders.states.pipe(
      map(({ data: held }) => (held?.accountId === account.id ? orders.find(order.id) : undefined)),
      filter((record) => record?.type === order.type),
      distinctUntilChanged(),
    );
    this.follow(present, (record = order) => ({ type: 'RecordChanged', order: record }));
    // Not while the user is ending it.
    const filled = combineLatest([orders.states, actions.running]).pipe(
      debounceTime(0),
      filter(([, running]) => orders.accountId === account.id && !running.has(orderKey(account.id, order.id))),
      map(() => orders.find(order.id)),
      filter((record) => record !== undefined && record.type !== order.type),
      take(1),
    );
    this.follow(filled, (record = order) => ({ type: 'OrderTypeChanged', order: record }));
    this.follow(actions.ended(account.id, order), (last) => ({ type: 'OrderDeleted', order: last }));
  }

  /** The user has ended the order. */
  finish(): void {
    this.#isOver = true;
  }

  protected readonly handlers: Handlers<OrderChangeEvent> = {
    QuoteChanged: ({ prices }) => {
      const { terms, quotes } = this.services;
      this.changeData({ prices, rate: rateOf(terms.conversion, bidOf(quotes)) });
    },
    MarketClosedOrOpened: ({ marketOpen }) => this.changeData({ marketOpen }),
    /** The order has changed elsewhere, or was partly closed. Untouched fields follow, so that no save restores old levels. */
    RecordChanged: ({ order }) =>
      this.#update((entries) => {
        const { opened, pendingPriceText, takeProfit, stopLoss } = entries;
        if (!opened || opened === order) return {};
        const before = fieldsOf(opened, this.services.terms);
        const now = fieldsOf(order, this.services.terms);
        return {
          opened: order,
          quantityText: order.volume.toString(),
          pendingPriceText: follow(pendingPriceText, before.pendingPriceText, now.pendingPriceText),
          takeProfit: follow(takeProfit, before.takeProfit, now.takeProfit),
          stopLoss: follow(stopLoss, before.stopLoss, now.stopLoss),
        };
      }),
    OrderDeleted: ({ order }) => this.#end(() => this.services.reports.onGone(order)),
    OrderTypeChanged: ({ order }) => this.#end(() => this.services.reports.onFilled(order)),

    TradingPriceChanged: ({ text }) => this.#update((entries) => typeInto(entries, 'pendingPrice', text)),
    StopLossChanged: ({ text }) => this.#update((entries) => typeInto(entries, 'stopLoss', text)),
    TakeProfitChanged: ({ text }) => this.#update((entries) => typeInto(entries, 'takeProfit', text)),
    Stepped: ({ field, isUp, count }) => this.#update((entries) => stepIn(entries, field, isUp, count)),
    StopLossActiveChanged: ({ isOn }) => this.#update((entries) => switchLevel(entries, 'stopLoss', isOn)),
    TakeProfitActiveChanged: ({ isOn }) => this.#update((entries) => switchLevel(entries, 'takeProfit', isOn)),

    EditButton: () => this.#modify(),
    EditButtonTradeEditEvent: () => this.#modify(),
  };

  #update(change: (entries: OrderEntries) => Partial<OrderEntries>): void {
    const { data } = this.state;
    if (data) this.changeData(change(data));
  }

  async #modify(): Promise<void> {
    const { account, order, orders, actions, reports } = this.services;
    const { data } = this.state;
    const change = data?.marketOpen && !this.#isOver ? changeOf(data) : undefined;
    const outcome = change && (await actions.modify(account.id, order, change));
    // If the order was filled before the response, the user is told that instead.
    const isFilled = isPendingType(order.type) && orders.find(order.id)?.type === sideOf(order.type);
    if (!outcome?.isDone || isFilled) throw new SubmitCancelled();
    this.finish();
    reports.onModified();
  }

  #end(report: () => void): void {
    if (this.#isOver) return;
    this.#isOver = true;
    report();
  }
}
