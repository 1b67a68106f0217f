import { CallFailure } from './callFailure';
import { HttpsException, NetworkUnavailableFailure, NoDataToTransformException, ResponseTransformException } from './failures';

/** A gateway has waited too long for the broker, whatever the body says. */
const lostResponse = 408;

/** Expired tokens and rate limits refuse the attempt; an earlier one may still have been executed. */
const attemptRefusals = [401, 429];

/** The broker's own errors have a trace id. */
const isFromBroker = ({ status, serverError }: HttpsException): boolean => serverError?.traceId !== undefined && status !== lostResponse;

/** The broker can be reached, but nothing came back for this call. */
export const isUnanswered = (error: unknown): boolean =>
  error instanceof HttpsException &&
  !(error instanceof NetworkUnavailableFailure) &&
  error.status === undefined &&
  error.cause instanceof CallFailure;

/** Whether the response was lost, so that the broker may have executed the call. With a server error of its own it has changed nothing. */
export function isAnswerLost(error: unknown): boolean {
  if (error instanceof ResponseTransformException || error instanceof NoDataToTransformException) return true;
  if (!(error instanceof HttpsException) || error.isUnsent) return false;
  // Without a cause the request was never sent.
  if (error.status === undefined) return error.cause instanceof CallFailure;
  return (error.status >= 500 || error.status === lostResponse) && !isFromBroker(error);
}

/** The broker is down or fails, and says that it has changed nothing. Some gateways say the same without knowing it. */
export const isBrokerDown = (error: unknown): boolean =>
  error instanceof HttpsException && !error.isUnsent && (error.status ?? 0) >= 500 && isFromBroker(error);

/** Whether nobody can say what has become of the call: the response was lost, or a gateway has refused what the broker may have accepted. */
export const isOutcomeUnknown = (error: unknown): boolean =>
  isAnswerLost(error) || (error instanceof HttpsException && !error.isUnsent && error.status !== undefined && !isFromBroker(error));

/** Whether the call may have been executed. Before the user repeats it, it has to be looked for, or keep its id. */
export const mayBeDone = (error: unknown): boolean => isOutcomeUnknown(error) || isBrokerDown(error);

/** Whether the broker has refused the call for good, and with it all earlier attempts with the same id. */
export const isFinalRefusal = (error: unknown): boolean =>
  error instanceof HttpsException &&
  !error.isUnsent &&
  error.status !== undefined &&
  error.status < 500 &&
  !attemptRefusals.includes(error.status) &&
  isFromBroker(error);

/** Whether the requested file may exist although it could not be read. */
export const isUnreached = (error: unknown): boolean =>
  error instanceof HttpsException && !error.isMissing && (error.status === undefined || error.status >= 400);
