const wait = 60_000;

/** How long to wait for another code. Hidden pages tick late or not at all: what counts is the clock. */
export class ResendCountdown {
  readonly #onTick: (remaining: number) => void;
  #timer: ReturnType<typeof setInterval> | undefined;
  #endsAt = 0;

  /** `onTick` hears at the start and every second how many milliseconds are left, in whole seconds. */
  constructor(onTick: (remaining: number) => void) {
    this.#onTick = onTick;
  }

  start(sentAt = Date.now()): void {
    this.stop();
    this.#endsAt = sentAt + wait;
    this.#timer = setInterval(() => this.#tick(), 1000);
    this.#tick();
  }

  stop(): void {
    clearInterval(this.#timer);
  }

  #tick(): void {
    const remaining = Math.max(0, Math.round((this.#endsAt - Date.now()) / 1000) * 1000);
    if (remaining === 0) this.stop();
    this.#onTick(remaining);
  }
}
