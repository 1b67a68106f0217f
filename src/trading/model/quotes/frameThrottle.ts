/** Milliseconds between two writes. Nobody reads faster, and every write causes a paint. */
export const interval = 100;

/** Rendering may use at most 1/6 of the main thread, so that input stays responsive. */
const parts = 6;
/** Upper limit on slow phones. */
const longestInterval = 250;

/** Throttles `write`: runs it in the next frame, then at most ten times a second. */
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
    // Timers run after the frame was painted, so this measures the paint too.
    setTimeout(() => {
      const took = performance.now() - start;
      this.#next = start + Math.min(longestInterval, Math.max(interval, took * parts));
    });
  };
}
