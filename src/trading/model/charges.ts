import type { Decimal } from '../../core/decimal';

/** Differences that are remembered: about ten seconds. */
const remembered = 20;
/** Equal differences in a row after which all older ones are out of date: something was booked. */
const certain = 5;

/**
 * Swaps and commission of an open trade: the difference between the broker's profit and the result of the price. The profit may
 * belong to a newer price than the app has, so a single difference proves nothing; the most frequent one counts.
 */
export class Charges {
  /** Undefined until there were a profit and a price. */
  amount: Decimal | undefined;
  #seen: readonly Decimal[] = [];
  /** The broker's latest profit, if it did not match the price. */
  #early: Decimal | undefined;

  /** Compares the broker's profit with the result of the latest price, if there is one. */
  takeProfit(profit: Decimal, result: Decimal | undefined): void {
    const difference = result && profit.minus(result);
    if (difference) this.#learn(difference);
    this.#early = difference && this.amount?.eq(difference) ? undefined : profit;
  }

  /** The next price may be the one to which that profit belongs. */
  takeResult(result: Decimal): void {
    if (this.#early) this.#learn(this.#early.minus(result));
    this.#early = undefined;
  }

  #learn(difference: Decimal): void {
    const seen = [...this.#seen, difference].slice(-remembered);
    const latest = seen.slice(-certain);
    this.#seen = latest.length === certain && latest.every((each) => each.eq(difference)) ? latest : seen;
    const times = (amount: Decimal): number => this.#seen.filter((each) => each.eq(amount)).length;
    if (!this.amount || times(difference) > times(this.amount)) this.amount = difference;
  }
}
