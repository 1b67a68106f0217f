import { namedException } from '../../backend/http/failures';
import { asFirstError, type Refusal } from '../../backend/http/refusals';
import type { Payment } from './payment';

const WithdrawalException = namedException('WithdrawalException', { isExpected: true });
const TransferFailure = namedException('TransferFailure', { isExpected: true });

/** The broker refuses a payment with a reason: the message of the first invalid field. */
export const refusalsOf = ({ path }: Pick<Payment, 'path'>): readonly Refusal[] => [
  { status: 400, failure: asFirstError(path.endsWith('withdrawal') ? WithdrawalException : TransferFailure) },
];
