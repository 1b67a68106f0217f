import { filter, firstValueFrom, merge, type Observable, skip, timer } from 'rxjs';
import { exponential, retry } from '../../core/async/retry';
import { HttpsException } from './failures';
import { isAnswerLost } from './isAnswerLost';

interface Delivery<Answer> {
  /** `resends`: number of earlier attempts. */
  readonly send: (resends: number) => Promise<Answer>;
  /** An earlier attempt may have been executed, whatever becomes of the next one. */
  readonly isInDoubt: boolean;
  /** The user has signed out. */
  readonly isOver: () => boolean;
  readonly isOnline: Observable<boolean>;
}

/** Expired tokens and rate limits refuse the attempt; an earlier one may still have been executed. */
const isFinal = (error: unknown): boolean =>
  error instanceof HttpsException && error.status !== undefined && error.status !== 401 && error.status !== 429 && !error.isUnsent;

/** Retries an idempotent call while its response is lost. Once it may have been executed, only the broker's response ends the retries. */
export function untilAnswered<Answer>({ send, isOver, isOnline, ...start }: Delivery<Answer>): Promise<Answer> {
  const returns = isOnline.pipe(skip(1), filter(Boolean));
  let resends = 0;
  let { isInDoubt } = start;
  return retry(() => send(resends++), {
    delays: exponential(1000, 15_000),
    until: (error) => {
      const isLost = isAnswerLost(error);
      isInDoubt ||= isLost;
      return !isInDoubt || isOver() || (!isLost && isFinal(error));
    },
    wait: (milliseconds) => firstValueFrom(merge(timer(milliseconds), returns)),
  });
}
