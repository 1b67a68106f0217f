import { firstValueFrom, merge, timer } from 'rxjs';
import { exponential, retry } from '../../core/async/retry';
import { brokerReturns } from '../../core/async/wakeUps';
import { isAnswerLost, isFinalRefusal } from './callOutcome';

interface Delivery<Answer> {
  /** `resends`: number of earlier attempts. */
  readonly send: (resends: number) => Promise<Answer>;
  /** An earlier attempt may have been executed, whatever becomes of the next one. */
  readonly isInDoubt: boolean;
  /** Nobody waits for the response any more, or another attempt might be executed as well. */
  readonly isTooLate: () => boolean;
  /** Why there was none. */
  readonly whyLost: () => Error;
  /** The user has signed out. */
  readonly isOver: () => boolean;
}

/** Retries an idempotent call while its response is lost. Once it may have been executed, only the broker's response ends the retries. */
export function untilAnswered<Answer>({ send, isOver, isTooLate, whyLost, ...start }: Delivery<Answer>): Promise<Answer> {
  let { isInDoubt } = start;
  return retry(send, {
    delays: exponential(1000, 15_000),
    until: (error) => {
      isInDoubt ||= isAnswerLost(error);
      if (!isInDoubt || isOver() || isFinalRefusal(error)) return true;
      if (isTooLate()) throw whyLost();
      return false;
    },
    wait: (milliseconds) => firstValueFrom(merge(timer(milliseconds), brokerReturns)),
  });
}
