import { filter, firstValueFrom, merge, type Observable, skip, timer } from 'rxjs';
import { exponential, retry } from '../../core/async/retry';
import { noAnswer } from '../../core/failures';
import { CallFailure } from './callFailure';
import { isAnswerLost, isFinalRefusal } from './callOutcome';
import { HttpsException } from './failures';

interface Delivery<Answer> {
  /** `resends`: number of earlier attempts. */
  readonly send: (resends: number) => Promise<Answer>;
  /** An earlier attempt may have been executed, whatever becomes of the next one. */
  readonly isInDoubt: boolean;
  /** Nobody waits for the response any more. */
  readonly isTooLate: () => boolean;
  /** The user has signed out. */
  readonly isOver: () => boolean;
  readonly isOnline$: Observable<boolean>;
}

/** The caller has given up. */
export const unanswered = (): HttpsException => new HttpsException({ message: noAnswer, cause: new CallFailure('timeout') });

/** Retries an idempotent call while its response is lost. Once it may have been executed, only the broker's response ends the retries. */
export function untilAnswered<Answer>({ send, isOver, isTooLate, isOnline$, ...start }: Delivery<Answer>): Promise<Answer> {
  const returns = isOnline$.pipe(skip(1), filter(Boolean));
  let { isInDoubt } = start;
  return retry(send, {
    delays: exponential(1000, 15_000),
    until: (error) => {
      isInDoubt ||= isAnswerLost(error);
      if (!isInDoubt || isOver() || isFinalRefusal(error)) return true;
      if (isTooLate()) throw unanswered();
      return false;
    },
    wait: (milliseconds) => firstValueFrom(merge(timer(milliseconds), returns)),
  });
}
