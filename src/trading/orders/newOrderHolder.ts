import { distinctUntilChanged, map } from 'rxjs';
import { accountAmounts, accountStatus, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import { type Decimal, max, zero } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { OrderActions, RunningRequest } from '../model/orderActions';
import { leverageOf, marginOf, type OrderTerms, type Prices, type Side, safeDistance, stepped } from '../model/orderRules';
import { bidOf, priceStream } from '../model/priceStream';
import type { QuoteBook } from '../model/quotes/quoteBook';
import { rateOf } from '../model/symbols/conversion';
import type { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { StatusFailure } from '../model/tradingFailures';
import type { NewOrder, TradingHub } from '../model/tradingHub';
import type { CheckedOrder } from './checkOrder';
import type { StopLossTakeProfitInputMode } from './fieldErrors';
import { changeMode, type OrderEntries, stepIn, typeInto } from './orderEntries';

type NewOrderEvent =
  | { readonly type: 'QuoteChanged'; readonly prices: Prices | undefined }
  | { readonly type: 'MarketClosedOrOpened'; readonly marketOpen: boolean; readonly isClosingOnly: boolean }
  | { readonly type: 'SocketStatusChanged'; readonly connected: boolean }
  | { readonly type: 'AccountEnableStatusChanged'; readonly accountEnabled: boolean }
  | {
      readonly type: 'AccountBalanceUpdated';
      readonly freeMargin: Decimal | undefined;
      readonly leverage: number | undefined;
    }
  | { readonly type: 'PlacingChanged'; readonly placing: RunningRequest | undefined }
  | { readonly type: 'PriceConditionActiveChanged'; readonly isActive: boolean }
  | {
      readonly type: 'QuantityChanged' | 'TradingPriceChanged' | 'StopLossChanged' | 'TakeProfitChanged';
      readonly text: string;
    }
  | { readonly type: 'QuantityAdjust'; readonly isUp: boolean; readonly isLarge: boolean }
  | {
      readonly type: 'TradingPriceAdjust' | 'StopLossAdjust' | 'TakeProfitAdjust';
      readonly isUp: boolean;
      readonly count: number;
    }
  | {
      readonly type: 'StopLossModeChanged' | 'TakeProfitModeChanged';
      readonly mode: StopLossTakeProfitInputMode;
    }
  /** `order`: as it was on screen. */
  | { readonly type: 'TradeButtonPushed'; readonly order: NewOrder | undefined };

export interface OrderSetupState extends OrderEntries {
  /** Trades in the instrument can only be closed. */
  readonly isClosingOnly: boolean;
  readonly leverage: number | undefined;
  readonly freeMargin: Decimal | undefined;
  /** The price on screen is live. */
  readonly connected: boolean;
  readonly accountEnabled: boolean;
  readonly placing: RunningRequest | undefined;
  /** The broker refused the order for lack of money. */
  readonly isShortOfMoney: boolean;
}

/** What the user has typed. */
export type OrderDraft = Pick<OrderSetupState, 'side' | 'quantityText' | 'isPending' | 'takeProfit' | 'stopLoss'> &
  Partial<Pick<OrderSetupState, 'pendingPriceText'>>;

export const draftOf = (state: OrderSetupState): OrderDraft => {
  const { side, quantityText, isPending, takeProfit, stopLoss, pendingPriceText } = state;
  const typed = { side, quantityText, isPending, takeProfit, stopLoss };
  return isPending ? { ...typed, pendingPriceText } : typed;
};

/** Called even after the sheet is closed. Errors go to the form. */
interface OrderReports {
  onSend(): void;
  onPlaced(): void;
}

interface Services {
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol;
  readonly terms: OrderTerms;
  readonly side: Side;
  /** From an earlier visit to the page. */
  readonly draft?: OrderDraft | undefined;
  readonly accounts: Pick<AccountsService, 'active' | 'figures'>;
  readonly hub: Pick<TradingHub, 'live' | 'hurry'>;
  readonly marketStatus: Pick<MarketStatus, 'of'>;
  readonly quotes: Pick<QuoteBook, 'read' | 'subscribe'>;
  readonly actions: Pick<OrderActions, 'place' | 'running'>;
  readonly reports: OrderReports;
  readonly log: Logger;
}

/** Better than the market. */
const defaultPendingPrice = (side: Side, prices: Prices, terms: OrderTerms): Decimal =>
  max(zero, side === 'buy' ? prices.ask.minus(safeDistance(terms, prices)) : prices.bid.plus(safeDistance(terms, prices)));

const noLevel = { isOn: false, text: '', mode: 'price' } as const;

const initialState = ({ side, terms, draft }: Services): OrderSetupState => ({
  terms,
  side,
  opened: undefined,
  quantityText: terms.lotMin.toString(),
  isPending: false,
  pendingPriceText: '',
  takeProfit: noLevel,
  stopLoss: noLevel,
  prices: undefined,
  rate: undefined,
  leverage: undefined,
  freeMargin: undefined,
  marketOpen: false,
  isClosingOnly: false,
  connected: false,
  accountEnabled: false,
  placing: undefined,
  isShortOfMoney: false,
  ...draft,
});

export const canTrade = ({ prices, marketOpen, connected, accountEnabled, quantityText, placing }: OrderSetupState): boolean =>
  prices !== undefined && marketOpen && connected && accountEnabled && quantityText !== '' && placing === undefined;

export const orderMargin = (
  { prices, rate, leverage, terms }: OrderSetupState,
  { openPrice, volume }: CheckedOrder,
): Decimal | undefined => (prices && rate && leverage ? marginOf(openPrice, volume, terms.contract, rate, leverage) : undefined);

/** The input of the order sheet, checked against the moving market. */
export class NewOrderHolder extends StateHolder<NewOrderEvent, OrderSetupState, Services> {
  protected readonly name = 'OrderSetup';
  protected override readonly eventSuffix = 'TradingOrderSetupEvent';

  constructor(services: Services) {
    super(services, { data: initialState(services) });
    const { account, symbol, accounts, hub, marketStatus, quotes, actions } = services;
    this.follow(priceStream(quotes, symbol.name), (prices) => ({ type: 'QuoteChanged', prices }));
    this.follow(marketStatus.of(symbol.name), (market) => ({
      type: 'MarketClosedOrOpened',
      marketOpen: market?.isOpen === true && !market.isClosingOnly,
      isClosingOnly: market?.isClosingOnly ?? false,
    }));
    const live = hub.live.pipe(map((names) => names.has(symbol.name)));
    this.follow(live.pipe(distinctUntilChanged()), (connected) => ({ type: 'SocketStatusChanged', connected }));
    const enabled = accounts.active.pipe(map((active) => active?.id === account.id && accountStatus(active) === 'enabled'));
    this.follow(enabled.pipe(distinctUntilChanged()), (accountEnabled) => ({
      type: 'AccountEnableStatusChanged',
      accountEnabled,
    }));
    this.follow(accounts.figures(account.id), (figures) => {
      const { freeMargin, leverage } = accountAmounts(account, figures);
      return { type: 'AccountBalanceUpdated', freeMargin, leverage };
    });
    this.follow(actions.running, (all) => ({ type: 'PlacingChanged', placing: all.get(account.id) }));
  }

  protected readonly handlers: Handlers<NewOrderEvent> = {
    QuoteChanged: ({ prices }) => {
      const { quotes } = this.services;
      this.#update(({ side, terms, isPending }) => ({
        prices,
        rate: rateOf(terms.conversion, bidOf(quotes)),
        // Once a pending order is chosen, its price belongs to the user.
        ...(prices && !isPending && { pendingPriceText: defaultPendingPrice(side, prices, terms).toFixed(terms.digits) }),
      }));
    },
    MarketClosedOrOpened: ({ marketOpen, isClosingOnly }) => this.changeData({ marketOpen, isClosingOnly }),
    SocketStatusChanged: ({ connected }) => {
      const { hub, account } = this.services;
      this.changeData({ connected });
      // Without a connection, the order cannot be sent.
      if (!connected) hub.hurry(account.id);
    },
    AccountEnableStatusChanged: ({ accountEnabled }) => this.changeData({ accountEnabled }),
    AccountBalanceUpdated: ({ freeMargin, leverage }) =>
      this.changeData({ freeMargin, leverage: leverageOf(leverage, this.services.symbol) }),
    PlacingChanged: ({ placing }) => this.changeData({ placing }),

    PriceConditionActiveChanged: ({ isActive }) => this.changeData({ isPending: isActive, isShortOfMoney: false }),
    QuantityChanged: ({ text }) => this.#update((entries) => ({ ...typeInto(entries, 'quantity', text), isShortOfMoney: false })),
    QuantityAdjust: ({ isUp, isLarge }) =>
      this.#update(({ terms, quantityText }) => ({
        quantityText: stepped(quantityText, terms.lotStep.times(isLarge ? 10 : 1).times(isUp ? 1 : -1)).toString(),
        isShortOfMoney: false,
      })),
    TradingPriceChanged: ({ text }) => this.#update((entries) => typeInto(entries, 'pendingPrice', text)),
    TradingPriceAdjust: ({ isUp, count }) => this.#update((entries) => stepIn(entries, 'pendingPrice', isUp, count)),

    StopLossChanged: ({ text }) => this.#update((entries) => typeInto(entries, 'stopLoss', text)),
    TakeProfitChanged: ({ text }) => this.#update((entries) => typeInto(entries, 'takeProfit', text)),
    StopLossAdjust: ({ isUp, count }) => this.#update((entries) => stepIn(entries, 'stopLoss', isUp, count)),
    TakeProfitAdjust: ({ isUp, count }) => this.#update((entries) => stepIn(entries, 'takeProfit', isUp, count)),
    StopLossModeChanged: ({ mode }) => this.#update((entries) => changeMode(entries, 'stopLoss', mode)),
    TakeProfitModeChanged: ({ mode }) => this.#update((entries) => changeMode(entries, 'takeProfit', mode)),

    TradeButtonPushed: async ({ order }) => {
      const { data } = this.state;
      if (!order || !data || !canTrade(data)) throw new SubmitCancelled();
      const { account, actions, reports } = this.services;
      this.changeData({ isShortOfMoney: false });
      try {
        const placing = actions.place(account.id, order);
        reports.onSend();
        if (!(await placing)) throw new SubmitCancelled();
        reports.onPlaced();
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
