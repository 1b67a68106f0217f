import { type Decimal, max, min, zero } from '../../core/decimal';
import type { AccountFigures } from './account';
import type { FloatingProfit } from './floatingProfit';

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
 * the profits around it; otherwise the latest move of the price would count twice. Once nothing has changed for a while, the
 * server's figure holds to the cent.
 */
export class LiveEquity {
  #figures: AccountFigures | undefined;
  /** What the server counts besides balance and profit, by the latest message and before it. */
  #extras = zero;
  #lastExtras = zero;
  #least = zero;
  #most = zero;
  #profit = zero;
  #lastProfit = zero;
  #movedAt = 0;
  #toldAt = 0;

  /** Undefined if the figures and the trades disagree: a closed trade has left one of them, but not the other yet. */
  read(figures: AccountFigures, floating: FloatingProfit): Decimal | undefined {
    if (!figures.volume.eq(floating.volume())) return undefined;
    const profit = floating.read() ?? zero;
    const now = performance.now();
    if (!profit.eq(this.#profit)) {
      this.#lastProfit = this.#profit;
      this.#profit = profit;
      this.#movedAt = now;
    }
    const extrasAt = (at: Decimal): Decimal => figures.equity.minus(figures.balance).minus(at);
    if (figures !== this.#figures) {
      const isMoving = this.#figures?.volume.eq(figures.volume) && now - this.#movedAt < lag;
      this.#figures = figures;
      this.#toldAt = now;
      this.#lastExtras = this.#extras;
      this.#extras = extrasAt(profit);
      this.#least = this.#most = extrasAt(isMoving ? this.#lastProfit : profit);
    }
    if (now - Math.max(this.#movedAt, this.#toldAt) >= calm) {
      this.#extras = this.#lastExtras = this.#least = this.#most = extrasAt(profit);
      return figures.equity;
    }
    this.#least = min(this.#least, extrasAt(profit));
    this.#most = max(this.#most, extrasAt(profit));
    if (this.#lastExtras.gte(this.#least) && this.#lastExtras.lte(this.#most)) this.#extras = this.#lastExtras;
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
