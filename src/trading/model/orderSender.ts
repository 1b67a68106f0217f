import { HubUnavailableFailure, UserLoginFailure } from '../../backend/hub/hubFailures';
import type { CallOptions } from '../../backend/hub/hubLink';
import { withTimeout } from '../../core/async/withTimeout';
import type { Logger } from '../../core/log/logger';
import { type JsonObject, optional } from '../../core/wire/json';
import { type OrderCall, orderCalls } from './orderCalls';
import type { QuoteBook } from './quotes/quoteBook';
import { OrderAnswerLostFailure, OrderNotSentFailure, PriceChangedFailure, RefusedFailure } from './tradingFailures';
import type { NewOrder } from './tradingHub';

interface OrderSenderSources {
  readonly isOnline: () => boolean;
  /** Checks a connection that has been silent. Until it has answered, it takes no call and has no live price. */
  readonly check: (accountId: string) => void;
  /** Resolves when the price of an instrument is live. */
  readonly whenLive: (symbol: string) => Promise<void>;
  readonly quotes: Pick<QuoteBook, 'read'>;
  readonly call: (accountId: string, method: string, argument: object, options: CallOptions) => Promise<JsonObject>;
  readonly log: Logger;
}

/** Milliseconds in which an order must be sent: later the price is another one, and the user may have given up. */
const sendingTime = 5_000;

/** Support finds the number of an order by it. */
const tag = 'TradingOrderSetupRepository';

/** Sends an order at once and at the price on screen, or not at all. */
export class OrderSender {
  readonly #sources: OrderSenderSources;

  constructor(sources: OrderSenderSources) {
    this.#sources = sources;
  }

  async place(accountId: string, order: NewOrder): Promise<number> {
    const reply = await this.send(accountId, orderCalls.place(order), order);
    const orderId = optional(reply.orderId, 'int', 'orderId');
    // The order was accepted anyway: its number arrives with the account's records.
    if (!orderId) throw new OrderAnswerLostFailure();
    return orderId;
  }

  async send(accountId: string, [method, argument]: OrderCall, order?: NewOrder): Promise<JsonObject> {
    const { isOnline, check, call, log } = this.#sources;
    // A socket survives the loss of the network for a while. It would queue the order and send it later, at another price.
    if (!isOnline()) throw new OrderNotSentFailure();
    const since = Date.now();
    check(accountId);
    if (order) await this.#confirmPrice(order);
    const timeout = sendingTime - Math.abs(Date.now() - since);
    log.info(() => `${method}Request: ${log.mask(argument)}`, tag);
    try {
      const reply = await call(accountId, method, argument, { timeout, isUrgent: true });
      log.info(() => `${method}Response: ${log.mask(reply)}`, tag);
      return reply;
    } catch (error) {
      if (error instanceof HubUnavailableFailure) throw new OrderNotSentFailure(error);
      // Only the broker's own refusal, of the order or of the login before it, says that nothing was executed.
      const isRefused = error instanceof RefusedFailure || error instanceof UserLoginFailure;
      throw isRefused ? error : new OrderAnswerLostFailure({ cause: error });
    }
  }

  /** Compares the price on screen with the live one. A pending order has its own price. */
  async #confirmPrice({ type, symbol, price }: NewOrder): Promise<void> {
    const { quotes, whenLive } = this.#sources;
    const openingPrice = () => quotes.read(symbol)?.[type === 'buy' ? 'ask' : 'bid'];
    const seen = openingPrice();
    if (price || !seen) return;
    await withTimeout(
      sendingTime,
      () => whenLive(symbol),
      () => new OrderNotSentFailure(),
    );
    if (openingPrice() !== seen) throw new PriceChangedFailure();
  }
}
