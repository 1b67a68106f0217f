/** Lets rows work only while they can be seen. */
export class VisibleRows {
  readonly #starts = new Map<Element, () => () => void>();
  readonly #stops = new Map<Element, () => void>();
  readonly #observer = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      if (isIntersecting) this.#start(target);
      else this.#stop(target);
    }
  });

  /** Calls `start` whenever the row comes into view, and what it gives back when the row leaves. */
  follow(row: Element, start: () => () => void): () => void {
    this.#starts.set(row, start);
    this.#observer.observe(row);
    return () => {
      this.#observer.unobserve(row);
      this.#starts.delete(row);
      this.#stop(row);
    };
  }

  #start(row: Element): void {
    const start = this.#starts.get(row);
    if (start && !this.#stops.has(row)) this.#stops.set(row, start());
  }

  #stop(row: Element): void {
    this.#stops.get(row)?.();
    this.#stops.delete(row);
  }
}
