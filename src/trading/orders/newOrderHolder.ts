import { combineLatest, distinctUntilChanged, map } from 'rxjs';
import { accountAmounts, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import { type Decimal, max, zero } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { OrderActions, Placing } from '../model/orderActions';
import { leverageOf, marginOf, type OrderTerms, type Prices, rateOf, stepped, type TradeCondition } from '../model/orderRules';
import { bidOf, priceStream } from '../model/priceStream';
import type { QuoteBook } from '../model/quotes/quoteBook';
import type { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { StatusFailure } from '../model/tradingFailures';
import type { TradeRecord, TradingHub } from '../model/tradingHub';
import type { StopLossTakeProfitInputMode } from './fieldErrors';
import { changeMode, type OrderEntries, stepIn, typeInto } from './orderEntries';
import { type OrderForm, orderForm } from './orderForm';

type NewOrderEvent =
  | { readonly type: 'QuoteChangedTradingOrderSetupEvent'; readonly prices: Prices | undefined }
  | { readonly type: 'MarketClosedOrOpenedTradingOrderSetupEvent'; readonly marketOpen: boolean }
  | { readonly type: 'SocketStatusChangedTradingOrderSetupEvent'; readonly connected: boolean }
  | { readonly type: 'AccountEnableStatusChangedTradingOrderSetupEvent'; readonly accountEnabled: boolean }
  | {
      readonly type: 'AccountBalanceUpdatedTradingOrderSetupEvent';
      readonly freeMargin: Decimal | undefined;
      readonly leverage: number | undefined;
    }
  | { readonly type: 'PlacingChanged'; readonly placing: Placing | undefined }
  | { readonly type: 'PriceConditionActiveChangedTradingOrderSetupEvent'; readonly isActive: boolean }
  | {
      readonly type:
        | 'QuantityChangedTradingOrderSetupEvent'
        | 'TradingPriceChangedTradingOrderSetupEvent'
        | 'StopLossChangedTradingOrderSetupEvent'
        | 'TakeProfitChangedTradingOrderSetupEvent';
      readonly text: string;
    }
  | { readonly type: 'QuantityAdjustTradingOrderSetupEvent'; readonly isUp: boolean; readonly isLarge: boolean }
  | {
      readonly type:
        | 'TradingPriceAdjustTradingOrderSetupEvent'
        | 'StopLossAdjustTradingOrderSetupEvent'
        | 'TakeProfitAdjustTradingOrderSetupEvent';
      readonly isUp: boolean;
      readonly count: number;
    }
  | {
      readonly type: 'StopLossModeChangedTradingOrderSetupEvent' | 'TakeProfitModeChangedTradingOrderSetupEvent';
      readonly mode: StopLossTakeProfitInputMode;
    }
  | { readonly type: 'TradeButtonPushedTradingOrderSetupEvent' };

export interface OrderSetupState extends OrderEntries {
  /** Until the user changes it, the pending price keeps its distance from the market. */
  readonly isPriceSet: boolean;
  readonly leverage: number | undefined;
  readonly freeMargin: Decimal | undefined;
  /** The price on screen is live. */
  readonly connected: boolean;
  readonly accountEnabled: boolean;
  readonly placing: Placing | undefined;
  /** The broker refused the order for lack of money. */
  readonly isShortOfMoney: boolean;
}

/** What the user has typed; the default pending price follows the market. */
export type OrderDraft = Pick<
  OrderSetupState,
  'tradeCondition' | 'quantityText' | 'priceConditionActive' | 'takeProfit' | 'stopLoss' | 'isPriceSet'
> &
  Partial<Pick<OrderSetupState, 'tradingPriceText'>>;

export const draftOf = (state: OrderSetupState): OrderDraft => {
  const { tradeCondition, quantityText, priceConditionActive, takeProfit, stopLoss, isPriceSet, tradingPriceText } = state;
  const typed = { tradeCondition, quantityText, priceConditionActive, takeProfit, stopLoss, isPriceSet };
  return isPriceSet ? { ...typed, tradingPriceText } : typed;
};

/** Called even after the sheet is closed, so that the result always reaches the user. Errors go to the form. */
interface OrderReports {
  onSend(): void;
  onPlaced(order: TradeRecord): void;
  /** Accepted by the broker, but not listed yet. */
  onLate(): void;
  onUnsure(): void;
}

interface Services {
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol;
  readonly terms: OrderTerms;
  readonly tradeCondition: TradeCondition;
  /** From an earlier visit to the page. */
  readonly draft?: OrderDraft | undefined;
  readonly accounts: Pick<AccountsService, 'active' | 'figures'>;
  readonly hub: Pick<TradingHub, 'connection' | 'withheld'>;
  readonly marketStatus: Pick<MarketStatus, 'of'>;
  readonly quotes: Pick<QuoteBook, 'read' | 'subscribe'>;
  readonly actions: Pick<OrderActions, 'place' | 'placing'>;
  readonly reports: OrderReports;
  readonly log: Logger;
}

/** Default of a pending price: better than the market by the minimum distance. */
const defaultPendingPrice = (side: TradeCondition, prices: Prices, { distance }: OrderTerms): Decimal =>
  max(zero, side === 'buy' ? prices.ask.minus(distance) : prices.bid.plus(distance));

const noLevel = { isOn: false, text: '', mode: 'price' } as const;

const initialState = ({ tradeCondition, terms, draft }: Services): OrderSetupState => ({
  terms,
  tradeCondition,
  opened: undefined,
  quantityText: terms.lotMin.toString(),
  priceConditionActive: false,
  tradingPriceText: '',
  isPriceSet: false,
  takeProfit: noLevel,
  stopLoss: noLevel,
  prices: undefined,
  rate: undefined,
  leverage: undefined,
  freeMargin: undefined,
  marketOpen: false,
  connected: false,
  accountEnabled: false,
  placing: undefined,
  isShortOfMoney: false,
  ...draft,
});

export const canTrade = ({ prices, marketOpen, connected, accountEnabled, quantityText, placing }: OrderSetupState): boolean =>
  prices !== undefined && marketOpen && connected && accountEnabled && quantityText !== '' && placing === undefined;

export const orderMargin = ({ prices, rate, leverage, terms }: OrderSetupState, { openPrice, volume }: OrderForm): Decimal | undefined =>
  prices && rate && leverage ? marginOf(openPrice, volume, terms.contract, rate, leverage) : undefined;

/** The input of the order sheet, checked against the moving market. */
export class NewOrderHolder extends StateHolder<NewOrderEvent, OrderSetupState, Services> {
  protected readonly name = 'OrderSetup';

  constructor(services: Services) {
    super(services, { data: initialState(services) });
    const { account, symbol, accounts, hub, marketStatus, quotes, actions } = services;
    this.follow(priceStream(quotes, symbol.name), (prices) => ({ type: 'QuoteChangedTradingOrderSetupEvent', prices }));
    this.follow(marketStatus.of(symbol.name), (market) => ({
      type: 'MarketClosedOrOpenedTradingOrderSetupEvent',
      marketOpen: market?.isOpen ?? false,
    }));
    const live = combineLatest([hub.connection, hub.withheld]).pipe(
      map(([{ accountId, state }, { quotes: still }]) => accountId === account.id && state === 'connected' && !still.has(symbol.name)),
    );
    this.follow(live.pipe(distinctUntilChanged()), (connected) => ({ type: 'SocketStatusChangedTradingOrderSetupEvent', connected }));
    const enabled = accounts.active.pipe(map((active) => active?.id === account.id && active.enabled && !active.readOnly));
    this.follow(enabled.pipe(distinctUntilChanged()), (accountEnabled) => ({
      type: 'AccountEnableStatusChangedTradingOrderSetupEvent',
      accountEnabled,
    }));
    this.follow(accounts.figures(account.id), (figures) => {
      const { freeMargin, leverage } = accountAmounts(account, figures);
      return { type: 'AccountBalanceUpdatedTradingOrderSetupEvent', freeMargin, leverage };
    });
    this.follow(actions.placing, (all) => ({ type: 'PlacingChanged', placing: all.get(account.id) }));
  }

  protected readonly handlers: Handlers<NewOrderEvent> = {
    QuoteChangedTradingOrderSetupEvent: ({ prices }) => {
      const { symbol, account, quotes } = this.services;
      this.#update(({ tradeCondition, terms, isPriceSet }) => ({
        prices,
        rate: rateOf(symbol.name, account.currency, bidOf(quotes)),
        ...(prices && !isPriceSet && { tradingPriceText: defaultPendingPrice(tradeCondition, prices, terms).toFixed(terms.digits) }),
      }));
    },
    MarketClosedOrOpenedTradingOrderSetupEvent: ({ marketOpen }) => this.changeData({ marketOpen }),
    SocketStatusChangedTradingOrderSetupEvent: ({ connected }) => this.changeData({ connected }),
    AccountEnableStatusChangedTradingOrderSetupEvent: ({ accountEnabled }) => this.changeData({ accountEnabled }),
    AccountBalanceUpdatedTradingOrderSetupEvent: ({ freeMargin, leverage }) =>
      this.changeData({ freeMargin, leverage: leverageOf(leverage, this.services.symbol) }),
    PlacingChanged: ({ placing }) => this.changeData({ placing }),

    PriceConditionActiveChangedTradingOrderSetupEvent: ({ isActive }) =>
      this.changeData({ priceConditionActive: isActive, isShortOfMoney: false }),
    QuantityChangedTradingOrderSetupEvent: ({ text }) =>
      this.#update((entries) => ({ ...typeInto(entries, 'quantity', text), isShortOfMoney: false })),
    QuantityAdjustTradingOrderSetupEvent: ({ isUp, isLarge }) =>
      this.#update(({ terms, quantityText }) => ({
        quantityText: stepped(quantityText, terms.lotStep.times(isLarge ? 10 : 1).times(isUp ? 1 : -1)).toString(),
        isShortOfMoney: false,
      })),
    TradingPriceChangedTradingOrderSetupEvent: ({ text }) =>
      this.#update((entries) => ({ ...typeInto(entries, 'pendingPrice', text), isPriceSet: true })),
    TradingPriceAdjustTradingOrderSetupEvent: ({ isUp, count }) =>
      this.#update((entries) => ({ ...stepIn(entries, 'pendingPrice', isUp, count), isPriceSet: true })),

    StopLossChangedTradingOrderSetupEvent: ({ text }) => this.#update((entries) => typeInto(entries, 'stopLoss', text)),
    TakeProfitChangedTradingOrderSetupEvent: ({ text }) => this.#update((entries) => typeInto(entries, 'takeProfit', text)),
    StopLossAdjustTradingOrderSetupEvent: ({ isUp, count }) => this.#update((entries) => stepIn(entries, 'stopLoss', isUp, count)),
    TakeProfitAdjustTradingOrderSetupEvent: ({ isUp, count }) => this.#update((entries) => stepIn(entries, 'takeProfit', isUp, count)),
    StopLossModeChangedTradingOrderSetupEvent: ({ mode }) => this.#update((entries) => changeMode(entries, 'stopLoss', mode)),
    TakeProfitModeChangedTradingOrderSetupEvent: ({ mode }) => this.#update((entries) => changeMode(entries, 'takeProfit', mode)),

    TradeButtonPushedTradingOrderSetupEvent: async () => {
      const { data } = this.state;
      const order = data && canTrade(data) ? orderForm(data).order : undefined;
      if (!order) throw new SubmitCancelled();
      const { account, actions, reports } = this.services;
      this.changeData({ isShortOfMoney: false });
      try {
        const placing = actions.place(account.id, order, () => reports.onUnsure());
        reports.onSend();
        const placement = await placing;
        if (placement?.order) reports.onPlaced(placement.order);
        else if (placement) reports.onLate();
        else throw new SubmitCancelled();
      } catch (error) {
        const isShortOfMoney = error instanceof StatusFailure && error.status === 'errorNoMoney';
        // After the sheet is closed, the error has to be shown elsewhere.
        if (!isShortOfMoney || this.isDisposed) throw error;
        this.changeData({ isShortOfMoney });
        throw new SubmitCancelled();
      }
    },
  };

  #update(change: (state: OrderSetupState) => Partial<OrderSetupState>): void {
    const state = this.state.data;
    if (state) this.changeData(change(state));
  }
}
