/** Milliseconds without a key after which the next one begins a new code. */
const newCodePause = 500;

/** Digits in the same rhythm belong to the code that was just completed: after a doubled one, they would shift all later codes. */
export class CodeRhythm {
  /** Set after each key that was accepted. */
  isComplete = false;
  #lastKeyAt = 0;

  /** Called for every key, with the time of its event. */
  isLeftOver(time: number): boolean {
    this.isComplete &&= time - this.#lastKeyAt < newCodePause;
    this.#lastKeyAt = time;
    return this.isComplete;
  }
}
