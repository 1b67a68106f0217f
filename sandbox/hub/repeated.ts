/** An interval whose period can change. */
export class Repeated {
  readonly #run: () => void;
  #timer: NodeJS.Timeout | undefined;

  constructor(run: () => void) {
    this.#run = run;
  }

  /** 0 stops it. */
  every(milliseconds: number): void {
    clearInterval(this.#timer);
    this.#timer = milliseconds > 0 ? setInterval(this.#run, milliseconds) : undefined;
  }
}
