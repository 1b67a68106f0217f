/** Milliseconds between two rounds of writing. Nobody reads faster, and it is the rounds that cost: each one is painted. */
export const interval = 100;

/** A phone that paints slowly keeps its time for the finger: a round takes at most one part in so many of it. */
const parts = 6;
/** However slow the phone, prices live. */
const longestInterval = 250;

/** Calls `write` with the next frame after it was asked for, and then at most ten times a second. */
export class FrameThrottle {
  readonly #write: () => void;
  #isWaiting = false;
  #next = Number.NEGATIVE_INFINITY;

  constructor(write: () => void) {
    this.#write = write;
  }

  ask(): void {
    if (this.#isWaiting) return;
    this.#isWaiting = true;
    const wait = this.#next - performance.now();
    if (wait > 0) setTimeout(() => requestAnimationFrame(this.#run), wait);
    else requestAnimationFrame(this.#run);
  }

  #run = (): void => {
    const start = performance.now();
    this.#next = start + interval;
    this.#isWaiting = false;
    this.#write();
    // The frame is painted before any timer runs.
    setTimeout(() => {
      const took = performance.now() - start;
      this.#next = start + Math.min(longestInterval, Math.max(interval, took * parts));
    });
  };
}
