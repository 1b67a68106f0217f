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
  /** Undefined until two differences were equal. */
  amount: Decimal | undefined;
  #likely: Decimal | undefined;
  #seen: readonly Decimal[] = [];
  /** The broker's latest profit, if it did not match the price. */
  #early: Decimal | undefined;

  /** Compares the broker's profit with the result of the latest price. */
  learnProfit(profit: Decimal, result: Decimal): void {
    const difference = profit.minus(result);
    this.#learn(difference);
    this.#early = this.amount?.eq(difference) ? undefined : profit;
  }

  /** The next price may be the one to which that profit belongs. */
  learnResult(result: Decimal): void {
    if (this.#early) this.#learn(this.#early.minus(result));
    this.#early = undefined;
  }

  #learn(difference: Decimal): void {
    const seen = [...this.#seen, difference].slice(-remembered);
    const latest = seen.slice(-certain);
    this.#seen = latest.length === certain && latest.every((each) => each.eq(difference)) ? latest : seen;
    const times = (amount: Decimal): number => this.#seen.filter((each) => each.eq(amount)).length;
    if (!this.#likely || times(difference) > times(this.#likely)) this.#likely = difference;
    this.amount = times(this.#likely) > 1 ? this.#likely : undefined;
  }
}
