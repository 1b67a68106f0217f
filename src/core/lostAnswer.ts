import { AppException, type L10NMessage } from './failures';

/** The connection broke before the broker answered, and a later look at its records shows that nothing has happened. */
export class NotCarriedOutFailure extends AppException {
  override readonly name = 'NotCarriedOutFailure';
  constructor(cause: unknown) {
    const defaultValue = 'The connection broke before your request reached the broker. Nothing was changed.';
    super({ message: { l10NKey: 'order_not_carried_out', defaultValue }, cause });
  }
}

/** While its records are being looked through. */
export const outcomeUnknown: L10NMessage = {
  l10NKey: 'order_outcome_unknown',
  defaultValue: 'The connection broke before the broker answered. We are finding out what became of your request. Please do not repeat it.',
};
