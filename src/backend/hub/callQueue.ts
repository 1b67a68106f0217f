interface Turn {
  readonly isUrgent: boolean;
  readonly begin: () => void;
}

interface TurnOptions {
  /** Goes before all calls that are not urgent. */
  readonly isUrgent: boolean;
  /** Milliseconds to wait for the turn. */
  readonly timeout: number;
  readonly failure: () => Error;
}

/** Runs one call at a time. A call whose turn does not come in time is never sent. */
export class CallQueue {
  readonly #waiting: Turn[] = [];
  #isBusy = false;

  async run<Result>(call: () => Promise<Result>, options: TurnOptions): Promise<Result> {
    if (this.#isBusy) await this.#turn(options);
    this.#isBusy = true;
    try {
      return await call();
    } finally {
      const next = this.#waiting.shift();
      if (next) next.begin();
      else this.#isBusy = false;
    }
  }

  #turn({ isUrgent, timeout, failure }: TurnOptions): Promise<void> {
    return new Promise((resolve, reject) => {
      const limit = setTimeout(() => {
        this.#waiting.splice(this.#waiting.indexOf(turn), 1);
        reject(failure());
      }, timeout);
      const turn: Turn = {
        isUrgent,
        begin: () => {
          clearTimeout(limit);
          resolve();
        },
      };
      const next = isUrgent ? this.#waiting.findIndex((each) => !each.isUrgent) : -1;
      this.#waiting.splice(next < 0 ? this.#waiting.length : next, 0, turn);
    });
  }
}
