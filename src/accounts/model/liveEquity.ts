import { type Decimal, max, min, zero } from '../../core/decimal';
import type { AccountFigures } from './account';
import type { FloatingProfit } from './floatingProfit';

const includes = (amounts: readonly Decimal[], amount: Decimal): boolean => amounts.some((each) => each.eq(amount));

/** Milliseconds that the page's price and the server's may differ. */
const lag = 1000;
/** Milliseconds without a change after which the server's figure and the profit on screen are about the same prices. */
const calm = 3000;

/**
 * The account's equity between two messages of the trading server: the server's figure, moved by what the open trades have won
 * or lost since. It also counts credit, and charges that the profit does not contain yet, so balance and profit alone are not
 * enough.
 *
 * A message may be about a price just before or after the one on screen. So the former extras stay as long as they fit one of
 * the profits around it; otherwise the latest move of the price would count twice. Others replace them if they explain two
 * messages exactly. Once nothing has changed for a while, the server's figure holds to the cent, unless it is from before an
 * outage: then it may be older than the profit.
 */
export class LiveEquity {
  #figures: AccountFigures | undefined;
  /** What the server counts besides balance and profit, by the latest message and by all before it. */
  #extras = zero;
  #lastExtras = zero;
  #least = zero;
  #most = zero;
  /** Extras with which a profit around the latest message explains it, and the one before it. */
  #exact: readonly Decimal[] = [];
  #lastExact: readonly Decimal[] = [];
  #profit = zero;
  #lastProfit = zero;
  #movedAt = 0;
  #toldAt = 0;
  #isConnected = true;

  /** Undefined if the figures and the trades disagree: a closed trade has left one of them, but not the other yet. */
  read(figures: AccountFigures, floating: FloatingProfit, isConnected: boolean): Decimal | undefined {
    if (!figures.volume.eq(floating.volume())) return undefined;
    const profit = floating.read() ?? zero;
    const now = performance.now();
    if (!profit.eq(this.#profit)) {
      this.#lastProfit = this.#profit;
      this.#profit = profit;
      this.#movedAt = now;
    }
    // Only the next message counts, which may follow the new connection after a moment.
    if (this.#isConnected && !isConnected) this.#toldAt = Number.POSITIVE_INFINITY;
    this.#isConnected = isConnected;
    const told = figures.equity.minus(figures.balance);
    const extrasAt = (at: Decimal): Decimal => told.minus(at);
    if (figures !== this.#figures) {
      const isMoving = this.#figures?.volume.eq(figures.volume) && now - this.#movedAt < lag;
      const isRepeated = this.#figures && told.eq(this.#figures.equity.minus(this.#figures.balance));
      this.#figures = figures;
      this.#toldAt = now;
      this.#extras = extrasAt(profit);
      this.#least = this.#most = extrasAt(isMoving ? this.#lastProfit : profit);
      // The same figure again proves nothing.
      if (!isRepeated) [this.#lastExact, this.#exact] = [this.#exact, [this.#least]];
    }
    if (isConnected && now - Math.max(this.#movedAt, this.#toldAt) >= calm) {
      this.#extras = this.#lastExtras = this.#least = this.#most = extrasAt(profit);
      return figures.equity;
    }
    const extras = extrasAt(profit);
    this.#least = min(this.#least, extras);
    this.#most = max(this.#most, extras);
    // Later profits are about other prices, and would pile up with each of them.
    if (now - this.#toldAt < lag && !includes(this.#exact, extras)) this.#exact = [...this.#exact, extras];
    const proven = includes(this.#exact, this.#lastExtras) ? undefined : this.#exact.find((each) => includes(this.#lastExact, each));
    if (proven) this.#lastExtras = proven;
    if (this.#lastExtras.gte(this.#least) && this.#lastExtras.lte(this.#most)) this.#extras = this.#lastExtras;
    // The server's figure, unless it is the first one: then the extras are credit.
    else if (this.#lastExact.length > 0) this.#extras = extras;
    return figures.balance.plus(profit).plus(this.#extras);
  }
}

/** Also calls `onChange` when the figures have become calm. */
export function subscribeUntilCalm(floating: FloatingProfit, onChange: () => void): () => void {
  let end: ReturnType<typeof setTimeout> | undefined;
  const wait = (): void => {
    clearTimeout(end);
    end = setTimeout(onChange, calm);
  };
  wait();
  const unsubscribe = floating.subscribe(() => {
    wait();
    onChange();
  });
  return () => {
    clearTimeout(end);
    unsubscribe();
  };
}
