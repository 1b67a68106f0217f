import { namedException } from '../../backend/http/failures';
import { asFirstError, type Refusal } from '../../backend/http/refusals';

/** The broker refused the payment and gave a reason. */
export const MovementRefusedException = namedException('MovementRefusedException', { isExpected: true });

/** With the message of the first invalid field. */
export const refusedPayment: readonly Refusal[] = [{ status: 400, failure: asFirstError(MovementRefusedException) }];
