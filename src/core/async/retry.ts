import { delay } from './delay';

interface RetryOptions {
  /** Milliseconds before each retry. When they run out, the last error is thrown. */
  readonly delays: Iterable<number>;
  /** Stops the retries, because of the error or because the caller has lost interest. Checked before and after each delay. */
  readonly until?: (error: unknown) => boolean;
  /** Called after every failed attempt; the first one is 0. */
  readonly onError?: (error: unknown, attempt: number) => void;
  /** Replaces the timer, for delays that can be cut short. */
  readonly wait?: (milliseconds: number) => Promise<unknown>;
}

/** Retries a failing task after each of the delays. The first attempt is 0. Only for idempotent tasks. */
export async function retry<Result>(
  task: (attempt: number) => Promise<Result>,
  { delays, until = () => false, onError, wait = delay }: RetryOptions,
): Promise<Result> {
  const left = delays[Symbol.iterator]();
  for (let attempt = 0; ; attempt++) {
    try {
      return await task(attempt);
    } catch (error) {
      onError?.(error, attempt);
      const next = left.next();
      if (next.done || until(error)) throw error;
      await wait(next.value);
      if (until(error)) throw error;
    }
  }
}

/** Delays of an endless exponential backoff. */
export function* exponential(first: number, longest = Number.POSITIVE_INFINITY): Generator<number, never> {
  for (let next = first; ; next *= 2) yield Math.min(next, longest);
}

/** Delays of an endless linear backoff: 1 step, 2 steps, 3 steps … */
export function* linear(step: number, longest = Number.POSITIVE_INFINITY): Generator<number, never> {
  for (let next = step; ; next += step) yield Math.min(next, longest);
}
