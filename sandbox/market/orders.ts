import { Big } from 'big.js';
import { isBuying, isTrade, type Trade, type TradingAccount, tradeState, tradeType } from './accounts';
import type { Quote } from './feed';
import { closingPrice, marginOf } from './figures';
import type { Instrument } from './instruments';
import { type Levels, levels, lots, newOrder, orderId } from './orderArguments';
import type { StatusName } from './statuses';
import { stopDistance } from './stopDistance';
import type { Desk, TradeBook } from './tradeBook';

export type OrderCall = 'PlaceOrder' | 'ModifyOrder' | 'DeleteOrder' | 'CloseOrder';
/** The order's id, or why the call failed. */
type Outcome<Call extends OrderCall = OrderCall> = number | StatusName<Call>;

type Given = Readonly<Record<string, unknown>>;

const maxOrders = 200;
const zero = new Big(0);

/** Half of the distance that the app's forms require, because the price moves while the user confirms. */
const minDistance = (instrument: Instrument): Big => instrument.tick.times(stopDistance(instrument)).div(2);

/** Whether stop loss and take profit are on the correct sides of `price` and at least this far away. */
function stopsFit(order: Pick<Trade, 'type'>, { price, stopLoss, takeProfit }: Levels, distance = zero): boolean {
  const above = (level: Big) => level.minus(price);
  const [loss, gain] = isBuying(order) ? [above(stopLoss).neg(), above(takeProfit)] : [above(stopLoss), above(takeProfit).neg()];
  const isClear = (level: Big, gap: Big) => level.eq(0) || (gap.gt(0) && gap.gte(distance));
  return isClear(stopLoss, loss) && isClear(takeProfit, gain);
}

function waitsRightly({ type }: Pick<Trade, 'type'>, price: Big, { bid, ask }: Quote, distance = zero): boolean {
  const gaps: Partial<Record<Trade['type'], Big>> = {
    [tradeType.buyLimit]: ask.minus(price),
    [tradeType.buyStop]: price.minus(ask),
    [tradeType.sellLimit]: price.minus(bid),
    [tradeType.sellStop]: bid.minus(price),
  };
  const gap = gaps[type];
  return !gap || (gap.gt(0) && gap.gte(distance));
}

/** Trading calls of a client. Returns the first failed check; always uses current prices, never the client's. */
export class Orders {
  readonly #desk: Desk;
  readonly #book: TradeBook;

  constructor(desk: Desk, book: TradeBook) {
    this.#desk = desk;
    this.#book = book;
  }

  readonly calls: { readonly [Call in OrderCall]: (account: TradingAccount, given: Given) => Outcome<Call> } = {
    PlaceOrder: (account, given) => this.#place(account, given),
    ModifyOrder: (account, given) => this.#modify(account, given),
    DeleteOrder: (account, given) => this.#delete(account, given),
    CloseOrder: (account, given) => this.#close(account, given),
  };

  #place(account: TradingAccount, given: Given): Outcome<'PlaceOrder'> {
    const order = newOrder(given);
    if (!order) return 'ErrorInvalidData';
    const instrument = this.#desk.find(order.symbol);
    if (!instrument) return 'ErrorConSymbolNotFound';
    const mode = this.#desk.sessions.tradeMode(instrument);
    if (mode !== 2) return mode === 0 ? 'ErrorSymbolTradeDisabled' : 'ErrorSymbolTradeCloseOnly';
    const shut = this.#shut(instrument);
    if (shut) return shut;
    if (!this.#desk.hasQuotes(instrument)) return 'ErrorSymbolPriceNotExist';
    const { min, max, step } = instrument.lots;
    if (order.lots.lt(min) || order.lots.gt(max) || !order.lots.mod(step).eq(0)) return 'ErrorBadVolume';

    const quote = this.#desk.quote(order.symbol);
    const price = !isTrade(order) ? order.price : isBuying(order) ? quote.ask : quote.bid;
    const wanted = { ...order, price };
    const distance = minDistance(instrument);
    if (!waitsRightly(order, price, quote) || !stopsFit(order, wanted)) return 'ErrorBadStops';
    if (!waitsRightly(order, price, quote, distance) || !stopsFit(order, wanted, distance)) return 'ErrorTradeCheckStopsFail';
    if (account.open.length >= maxOrders) return 'ErrorLimitPositions';
    const rate = this.#desk.rate(instrument.currency, account.currency);
    const margin = marginOf({ price, lots: order.lots, rate }, instrument, account.leverage);
    if (isTrade(order) && margin.gt(this.#desk.figures(account).free)) return 'ErrorNoMoney';
    return this.#book.open(account, { ...wanted, rate });
  }

  #modify(account: TradingAccount, given: Given): Outcome<'ModifyOrder'> {
    const id = orderId(given);
    const wanted = levels(given);
    if (id === undefined || !wanted || wanted.price.eq(0)) return 'ErrorInvalidData';
    const found = this.#book.find(id);
    if (!found) return 'ErrorGetOrder';
    if (found.account !== account) return 'ErrorTradeRecordLoginMismatch';
    const { trade, instrument } = found;
    if (trade.state !== tradeState.open) return 'ErrorIncorrectCantModifyInState';
    const shut = this.#shut(instrument);
    if (shut) return shut;
    if (!this.#desk.hasQuotes(instrument)) return 'ErrorSymbolPriceNotExist';

    const quote = this.#desk.quote(trade.symbol);
    const distance = minDistance(instrument);
    const fits = isTrade(trade)
      ? stopsFit(trade, { ...wanted, price: closingPrice(trade, quote) })
      : waitsRightly(trade, wanted.price, quote, distance) && stopsFit(trade, wanted, distance);
    if (!fits) return 'ErrorTradeCheckStopsFail';
    this.#book.change(account, trade, isTrade(trade) ? { ...wanted, price: trade.price } : wanted);
    return id;
  }

  #delete(account: TradingAccount, given: Given): Outcome<'DeleteOrder'> {
    const id = orderId(given);
    if (id === undefined) return 'ErrorInvalidData';
    const found = this.#book.find(id);
    if (!found) return 'ErrorTradeRecordNotFound';
    if (found.account !== account) return 'ErrorTradeRecordLoginMismatch';
    const { trade, instrument } = found;
    if (isTrade(trade) && !trade.wasPending) return 'ErrorCantDeleteNotPendingOrders';
    if (isTrade(trade) || trade.state !== tradeState.open) return 'ErrorIncorrectOrderState';
    const shut = this.#shut(instrument);
    if (shut) return shut;
    this.#book.drop(account, trade);
    return id;
  }

  #close(account: TradingAccount, given: Given): Outcome<'CloseOrder'> {
    const id = orderId(given);
    const volume = lots(given);
    if (id === undefined || !volume) return 'ErrorInvalidData';
    const found = this.#book.find(id);
    if (!found || !isTrade(found.trade) || found.trade.state !== tradeState.open) return 'ErrorOrderNotFound';
    if (found.account !== account) return 'ErrorTradeRecordLoginMismatch';
    const { trade, instrument } = found;
    const shut = this.#shut(instrument);
    if (shut) return shut;
    if (!this.#desk.hasQuotes(instrument)) return 'ErrorSymbolPriceNotExist';
    const { min, step } = instrument.lots;
    const rest = trade.lots.minus(volume);
    if (volume.eq(0) || rest.lt(0) || !volume.mod(step).eq(0) || (rest.gt(0) && rest.lt(min))) return 'ErrorBadVolume';
    this.#book.close(account, trade, closingPrice(trade, this.#desk.quote(trade.symbol)), { lots: volume });
    return id;
  }

  #shut(instrument: Instrument): 'ErrorHoliday' | 'ErrorTradeSessionIsNotActive' | undefined {
    const session = this.#desk.sessions.status(instrument);
    if (session === 'open') return undefined;
    return session === 'holiday' ? 'ErrorHoliday' : 'ErrorTradeSessionIsNotActive';
  }
}
