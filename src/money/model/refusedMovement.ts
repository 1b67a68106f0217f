import { namedException } from '../../backend/http/failures';
import { asFirstError, type Refusal } from '../../backend/http/refusals';

/** The broker refused the movement and gave a reason. */
export const MovementRefusedException = namedException('MovementRefusedException', { isExpected: true });

/** With the message of the first invalid field. */
export const refusedMovement: readonly Refusal[] = [{ status: 400, failure: asFirstError(MovementRefusedException) }];
