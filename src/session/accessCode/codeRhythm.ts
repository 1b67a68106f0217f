/** Milliseconds without a key after which the next one begins a new code. */
const newCodePause = 500;

/** Digits in the same rhythm belong to the code that was just completed: after a doubled one, they would shift all later codes. */
export class CodeRhythm {
  /** Set after each key that was accepted. */
  isComplete = false;
  #lastKeyAt = 0;

  /** Called for every key. */
  isLeftOver(): boolean {
    const now = performance.now();
    this.isComplete &&= now - this.#lastKeyAt < newCodePause;
    this.#lastKeyAt = now;
    return this.isComplete;
  }
}
