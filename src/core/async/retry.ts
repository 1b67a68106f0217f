import { delay } from './delay';

interface RetryOptions {
  /** Milliseconds to wait before each retry. When they run out, the last error is thrown. */
  readonly delays: Iterable<number>;
  /** Stops the retries: an error that no retry can help, or a caller that has lost interest. Checked before and after each wait. */
  readonly until?: (error: unknown) => boolean;
  /** Hears of each failed attempt, the first one with 0. */
  readonly onError?: (error: unknown, attempt: number) => void;
  /** Replaces the plain timer, for a wait that something can cut short. */
  readonly wait?: (milliseconds: number) => Promise<unknown>;
}

/** Repeats a failing task after growing delays. Only for tasks that may run twice: reads, or idempotent writes. */
export async function retry<Result>(
  task: () => Promise<Result>,
  { delays, until = () => false, onError, wait = delay }: RetryOptions,
): Promise<Result> {
  const left = delays[Symbol.iterator]();
  for (let attempt = 0; ; attempt++) {
    try {
      return await task();
    } catch (error) {
      onError?.(error, attempt);
      const next = left.next();
      if (next.done || until(error)) throw error;
      await wait(next.value);
      if (until(error)) throw error;
    }
  }
}

/** Delays of an exponential backoff, without an end. */
export function* exponential(first: number, longest = Number.POSITIVE_INFINITY): Generator<number, never> {
  for (let next = first; ; next *= 2) yield Math.min(next, longest);
}

/** Delays of a linear backoff: 1 step, 2 steps, 3 steps …, without an end. */
export function* linear(step: number, longest = Number.POSITIVE_INFINITY): Generator<number, never> {
  for (let next = step; ; next += step) yield Math.min(next, longest);
}
