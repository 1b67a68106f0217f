import { CallFailure } from '../../backend/http/chain';
import { HttpsException, NetworkUnavailableFailure } from '../../backend/http/failures';

/** Whether the broker can be reached, but the response to this call was lost. */
export const isUnanswered = (error: unknown): boolean =>
  error instanceof HttpsException &&
  !(error instanceof NetworkUnavailableFailure) &&
  error.status === undefined &&
  error.cause instanceof CallFailure;
