/** Milliseconds without a key after which the next one begins a new code, unless the user types more slowly. */
const newCodePause = 500;
/** Milliseconds after which also the slowest users know that the last code was wrong. */
const longestPause = 1500;

/** Digits in the same rhythm belong to the code that was just completed: after a doubled one, they would shift all later codes. */
export class CodeRhythm {
  /** Set after each key that was accepted. */
  isComplete = false;
  #lastKeyAt = 0;
  /** Milliseconds between the keys of one code. */
  #gaps: readonly number[] = [0, 0, 0, 0, 0];

  /** Called for every key, with the time of its event. */
  isLeftOver(time: number): boolean {
    const gap = time - this.#lastKeyAt;
    // The median: neither a doubled digit nor a pause changes the user's usual pace.
    const [, , pace = 0] = this.#gaps.toSorted((a, b) => a - b);
    this.isComplete &&= gap < Math.max(newCodePause, Math.min(1.5 * pace, longestPause));
    this.#lastKeyAt = time;
    this.#gaps = [...this.#gaps.slice(1), gap];
    return this.isComplete;
  }
}
