import { namedException } from '../../backend/http/failures';
import { as, type Refusal } from '../../backend/http/refusals';

/** The client proves who they are by documents: there is no identity check for them. */
export const RequestedVerificationNotSupportedException = namedException('RequestedVerificationNotSupportedException');

export const noIdentityCheck: readonly Refusal[] = [
  {
    status: 400,
    entry: 'requested_verification_not_supported_error_code',
    failure: as(RequestedVerificationNotSupportedException),
  },
];
