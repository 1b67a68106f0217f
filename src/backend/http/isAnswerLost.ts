import { CallFailure } from './chain';
import { HttpsException, NoDataToTransformException, ResponseTransformException } from './failures';

/**
 * Whether the broker may have executed a call although it failed here. A server error of its own has a trace id and means that
 * nothing was changed; one from a gateway says nothing.
 */
export function isAnswerLost(error: unknown): boolean {
  if (error instanceof ResponseTransformException || error instanceof NoDataToTransformException) return true;
  if (!(error instanceof HttpsException) || error.isUnsent) return false;
  // Without a cause the request was never sent.
  if (error.status === undefined) return error.cause instanceof CallFailure;
  return error.status === 408 || (error.status >= 500 && error.serverError?.traceId === undefined);
}

/** A gateway may refuse what the broker has executed. Only the broker's own errors have a trace id. */
const isGateways = (error: unknown): boolean =>
  error instanceof HttpsException && !error.isUnsent && error.status !== undefined && error.serverError?.traceId === undefined;

/** Whether the call may have been executed. Before the user repeats it, it has to be looked for, or keep its id. */
export const mayBeDone = (error: unknown): boolean => isAnswerLost(error) || isGateways(error);
