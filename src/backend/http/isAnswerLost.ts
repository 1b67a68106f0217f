import { CallFailure } from './chain';
import { HttpsException, NoDataToTransformException, ResponseTransformException } from './failures';

/** Whether the broker may have executed a call although it failed here. */
export function isAnswerLost(error: unknown): boolean {
  if (error instanceof ResponseTransformException || error instanceof NoDataToTransformException) return true;
  if (!(error instanceof HttpsException) || error.isUnsent) return false;
  // Without a cause the request was never sent.
  if (error.status === undefined) return error.cause instanceof CallFailure;
  return error.status >= 500 || error.status === 408;
}
