import { HttpsException } from '../../backend/http/failures';

/** Whether a picture may be there although it could not be fetched. */
export const isUnreached = (failure: unknown): boolean =>
  failure instanceof HttpsException && !failure.isMissing && (failure.status === undefined || failure.status >= 400);
