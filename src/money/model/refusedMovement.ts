import { namedException } from '../../backend/http/failures';
import { asFirstError, type Refusal } from '../../backend/http/refusals';

/** The broker did not want to move the money, and said why. */
export const MovementRefusedException = namedException('MovementRefusedException', { isExpected: true });

/** Told in the words of the first field that is wrong. */
export const refusedMovement: readonly Refusal[] = [{ status: 400, failure: asFirstError(MovementRefusedException) }];
