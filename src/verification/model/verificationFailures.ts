import { namedException } from '../../backend/http/failures';
import { as, type Refusal } from '../../backend/http/refusals';

/** The identity check is not available to this user; they upload documents. */
export const RequestedVerificationNotSupportedException = namedException('RequestedVerificationNotSupportedException');

export const noIdentityCheck: readonly Refusal[] = [
  {
    status: 400,
    entry: 'requested_verification_not_supported_error_code',
    failure: as(RequestedVerificationNotSupportedException),
  },
];
