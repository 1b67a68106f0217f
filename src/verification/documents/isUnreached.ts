import { HttpsException } from '../../backend/http/failures';

/** Whether a picture may exist although loading failed. */
export const isUnreached = (failure: unknown): boolean =>
  failure instanceof HttpsException && !failure.isMissing && (failure.status === undefined || failure.status >= 400);
