import { distinctUntilChanged, map } from 'rxjs';
import { accountAmounts, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import { type Decimal, decimal, max, round, zero } from '../../core/decimal';
import { type AppException, mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/logger';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { MarketStatus } from '../model/marketStatus';
import type { OrderActions } from '../model/orderActions';
import {
  type Level,
  leap,
  leverageOf,
  type OrderTerms,
  type Prices,
  rateOf,
  stepped,
  type TradeCondition,
  typedNumber,
  volumeDigits,
} from '../model/orderRules';
import { bidOf, priceStream } from '../model/priceStream';
import type { QuoteBook } from '../model/quoteBook';
import type { TradingSymbol } from '../model/symbol';
import { StatusFailure } from '../model/tradingFailures';
import type { TradeRecord, TradingHub } from '../model/tradingHub';
import type { StopLossTakeProfitInputMode } from './fieldErrors';
import { frameOf, levelValue, type OrderSetupState, orderForm, suggestedLevel } from './orderForm';

type OrderSetupEvent =
  | { readonly type: 'QuoteChangedTradingOrderSetupEvent'; readonly prices: Prices | undefined }
  | { readonly type: 'MarketClosedOrOpenedTradingOrderSetupEvent'; readonly marketOpen: boolean }
  | { readonly type: 'SocketStatusChangedTradingOrderSetupEvent'; readonly connected: boolean }
  | { readonly type: 'AccountEnableStatusChangedTradingOrderSetupEvent'; readonly accountEnabled: boolean }
  | {
      readonly type: 'AccountBalanceUpdatedTradingOrderSetupEvent';
      readonly freeMargin: Decimal | undefined;
      readonly leverage: number | undefined;
    }
  | { readonly type: 'PlacementChangedTradingOrderSetupEvent'; readonly progress: OrderSetupState['progress'] }
  | { readonly type: 'QuantityChangedTradingOrderSetupEvent'; readonly text: string }
  | { readonly type: 'QuantityAdjustTradingOrderSetupEvent'; readonly isUp: boolean; readonly isLarge: boolean }
  | { readonly type: 'PriceConditionActiveChangedTradingOrderSetupEvent'; readonly isActive: boolean }
  | { readonly type: 'TradingPriceChangedTradingOrderSetupEvent'; readonly text: string }
  | { readonly type: 'TradingPriceAdjustTradingOrderSetupEvent'; readonly isUp: boolean; readonly count: number }
  | { readonly type: 'StopLossChangedTradingOrderSetupEvent' | 'TakeProfitChangedTradingOrderSetupEvent'; readonly text: string }
  | {
      readonly type: 'StopLossAdjustTradingOrderSetupEvent' | 'TakeProfitAdjustTradingOrderSetupEvent';
      readonly isUp: boolean;
      readonly count: number;
    }
  | {
      readonly type: 'StopLossModeChangedTradingOrderSetupEvent' | 'TakeProfitModeChangedTradingOrderSetupEvent';
      readonly mode: StopLossTakeProfitInputMode;
    }
  | { readonly type: 'TradeButtonPushedTradingOrderSetupEvent' };

/** Told also when the sheet is gone: an order's result is never kept back. */
interface OrderReports {
  onSend(): void;
  onPlaced(order: TradeRecord): void;
  /** Taken by the broker, not listed yet. */
  onLate(): void;
  onUnsure(): void;
  onFailure(failure: AppException): void;
}

interface OrderSetupSources {
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol;
  readonly terms: OrderTerms;
  readonly tradeCondition: TradeCondition;
  readonly accounts: Pick<AccountsService, 'active' | 'figures'>;
  readonly hub: Pick<TradingHub, 'connection'>;
  readonly marketStatus: Pick<MarketStatus, 'of'>;
  readonly quotes: Pick<QuoteBook, 'read' | 'subscribe'>;
  readonly actions: Pick<OrderActions, 'place' | 'placing'>;
  readonly reports: OrderReports;
  readonly log: Logger;
}

const centDigits = 2;

/** Where a pending order may wait at the least: better than the market by the least distance. */
const defaultPendingPrice = (side: TradeCondition, prices: Prices, { distance }: OrderTerms): Decimal =>
  max(zero, side === 'buy' ? prices.ask.minus(distance) : prices.bid.plus(distance));

function initialState({ tradeCondition, terms, actions }: OrderSetupSources): OrderSetupState {
  return {
    terms,
    tradeCondition,
    quantityText: terms.lotMin.toString(),
    priceConditionActive: false,
    tradingPriceText: '',
    isPriceSet: false,
    takeProfit: { text: '', mode: 'price' },
    stopLoss: { text: '', mode: 'price' },
    prices: undefined,
    rate: undefined,
    leverage: undefined,
    freeMargin: undefined,
    marketOpen: false,
    connected: false,
    accountEnabled: false,
    progress: actions.placing.value,
    error: undefined,
    isShortOfMoney: false,
  };
}

/** What is entered in the order sheet, held against the market as it moves. */
export class NewOrderHolder extends StateHolder<OrderSetupEvent, OrderSetupState, OrderSetupSources> {
  protected readonly name = 'OrderSetup';

  constructor(sources: OrderSetupSources) {
    super(sources, { data: initialState(sources) });
    const { account, symbol, accounts, hub, marketStatus, quotes, actions } = sources;
    this.follow(priceStream(quotes, symbol.name), (prices) => ({ type: 'QuoteChangedTradingOrderSetupEvent', prices }));
    this.follow(marketStatus.of(symbol.name), (market) => ({
      type: 'MarketClosedOrOpenedTradingOrderSetupEvent',
      marketOpen: market?.isOpen ?? false,
    }));
    const connected = hub.connection.pipe(map(({ accountId, state }) => accountId === account.id && state === 'connected'));
    this.follow(connected.pipe(distinctUntilChanged()), (isConnected) => ({
      type: 'SocketStatusChangedTradingOrderSetupEvent',
      connected: isConnected,
    }));
    const enabled = accounts.active.pipe(map((active) => active?.id === account.id && active.enabled && !active.readOnly));
    this.follow(enabled.pipe(distinctUntilChanged()), (accountEnabled) => ({
      type: 'AccountEnableStatusChangedTradingOrderSetupEvent',
      accountEnabled,
    }));
    this.follow(accounts.figures(account.id), (figures) => {
      const { freeMargin, leverage } = accountAmounts(account, figures);
      return { type: 'AccountBalanceUpdatedTradingOrderSetupEvent', freeMargin, leverage };
    });
    this.follow(actions.placing, (progress) => ({ type: 'PlacementChangedTradingOrderSetupEvent', progress }));
  }

  protected readonly handlers: Handlers<OrderSetupEvent> = {
    QuoteChangedTradingOrderSetupEvent: ({ prices }) => this.#setPrices(prices),
    MarketClosedOrOpenedTradingOrderSetupEvent: ({ marketOpen }) => this.changeData({ marketOpen }),
    SocketStatusChangedTradingOrderSetupEvent: ({ connected }) => this.changeData({ connected }),
    AccountEnableStatusChangedTradingOrderSetupEvent: ({ accountEnabled }) => this.changeData({ accountEnabled }),
    AccountBalanceUpdatedTradingOrderSetupEvent: ({ freeMargin, leverage }) =>
      this.changeData({ freeMargin, leverage: leverageOf(leverage, this.services.symbol) }),
    PlacementChangedTradingOrderSetupEvent: ({ progress }) => this.changeData({ progress }),

    QuantityChangedTradingOrderSetupEvent: ({ text }) => this.#setQuantity((terms) => typedNumber(text, volumeDigits(terms))),
    QuantityAdjustTradingOrderSetupEvent: ({ isUp, isLarge }) =>
      this.#setQuantity(({ lotStep }, before) => stepped(before, lotStep.times(isLarge ? 10 : 1).times(isUp ? 1 : -1)).toString()),

    PriceConditionActiveChangedTradingOrderSetupEvent: ({ isActive }) =>
      this.changeData({ priceConditionActive: isActive, isShortOfMoney: false }),
    TradingPriceChangedTradingOrderSetupEvent: ({ text }) =>
      this.#update(({ terms }) => ({ tradingPriceText: typedNumber(text, terms.digits), isPriceSet: true })),
    TradingPriceAdjustTradingOrderSetupEvent: ({ isUp, count }) =>
      this.#update(({ terms, tradingPriceText }) => ({
        tradingPriceText: stepped(tradingPriceText, leap(terms.tick, isUp, count)).toFixed(terms.digits),
        isPriceSet: true,
      })),

    StopLossChangedTradingOrderSetupEvent: ({ text }) => this.#typeLevel('stopLoss', text),
    TakeProfitChangedTradingOrderSetupEvent: ({ text }) => this.#typeLevel('takeProfit', text),
    StopLossAdjustTradingOrderSetupEvent: ({ isUp, count }) => this.#stepLevel('stopLoss', isUp, count),
    TakeProfitAdjustTradingOrderSetupEvent: ({ isUp, count }) => this.#stepLevel('takeProfit', isUp, count),
    StopLossModeChangedTradingOrderSetupEvent: ({ mode }) => this.#changeMode('stopLoss', mode),
    TakeProfitModeChangedTradingOrderSetupEvent: ({ mode }) => this.#changeMode('takeProfit', mode),

    TradeButtonPushedTradingOrderSetupEvent: () => this.#place(),
  };

  #update(change: (state: OrderSetupState) => Partial<OrderSetupState>): void {
    const state = this.state.data;
    if (state) this.changeData(change(state));
  }

  #setPrices(prices: Prices | undefined): void {
    const { symbol, account, quotes } = this.services;
    this.#update(({ tradeCondition, terms, isPriceSet }) => ({
      prices,
      rate: rateOf(symbol.name, account.currency, bidOf(quotes)),
      ...(prices && !isPriceSet && { tradingPriceText: defaultPendingPrice(tradeCondition, prices, terms).toFixed(terms.digits) }),
    }));
  }

  #setQuantity(next: (terms: OrderTerms, before: string) => string): void {
    this.#update(({ terms, quantityText }) => ({ quantityText: next(terms, quantityText), error: undefined, isShortOfMoney: false }));
  }

  #typeLevel(level: Level, text: string): void {
    this.#update(({ terms, [level]: { mode } }) => ({
      [level]: { mode, text: typedNumber(text, mode === 'price' ? terms.digits : centDigits) },
    }));
  }

  /** An empty field starts at a level that the broker takes, even when the market has moved on a little. */
  #stepLevel(level: Level, isUp: boolean, count: number): void {
    this.#update((state) => {
      const { text, mode } = state[level];
      const digits = mode === 'price' ? state.terms.digits : centDigits;
      const step = leap(mode === 'price' ? state.terms.tick : unit, isUp, count);
      const next = text === '' ? this.#suggested(state, level) : stepped(text, step).toFixed(digits);
      return { [level]: { mode, text: next } };
    });
  }

  #suggested(state: OrderSetupState, level: Level): string {
    const { terms } = state;
    if (!state.prices) return '';
    const frame = frameOf(state);
    const price = suggestedLevel(level, frame, terms);
    if (state[level].mode === 'price') return price.toFixed(terms.digits);
    return levelValue(level, { text: price.toString(), mode: 'price' }, frame).profit?.abs().toFixed(centDigits) ?? '';
  }

  #changeMode(level: Level, mode: StopLossTakeProfitInputMode): void {
    this.#update((state) => {
      const input = state[level];
      if (input.mode === mode) return {};
      const { price, profit } = levelValue(level, input, frameOf(state));
      return { [level]: { mode, text: mode === 'price' ? priceText(price, state.terms) : amountText(level, profit) } };
    });
  }

  async #place(): Promise<void> {
    const state = this.state.data;
    const form = state && orderForm(state);
    if (!form?.canTrade || !form.order) return;
    const { account, actions, reports, log } = this.services;
    this.changeData({ error: undefined, isShortOfMoney: false });
    try {
      const placing = actions.place(account.id, form.order, () => reports.onUnsure());
      reports.onSend();
      const placement = await placing;
      if (placement?.order) reports.onPlaced(placement.order);
      else if (placement) reports.onLate();
    } catch (error) {
      log.exception('The order was not placed', error, 'TradeButtonPushedTradingOrderSetupEvent');
      this.#refuse(mapErrorToFailure(error));
    }
  }

  #refuse(failure: AppException): void {
    // With the sheet gone nobody would read it there.
    const status = failure instanceof StatusFailure && !this.isDisposed ? failure.status : undefined;
    if (status === 'errorBadVolume') this.changeData({ error: failure.l10n });
    else if (status === 'errorNoMoney') this.changeData({ isShortOfMoney: true });
    else this.services.reports.onFailure(failure);
  }
}

const unit = decimal(1);

const priceText = (price: Decimal | undefined, { digits }: OrderTerms): string =>
  price?.gt(0) ? round(price, digits, 'down').toFixed(digits) : '';

/** A stop loss that would win, or a take profit that would lose, is none. */
function amountText(level: Level, profit: Decimal | undefined): string {
  const amount = level === 'stopLoss' ? profit?.neg() : profit;
  return amount?.gt(0) ? amount.toFixed(centDigits) : '';
}
