import { AppException, type L10NMessage } from '../../core/failures';

/** No response has arrived, and the broker's records do not show the outcome in time. It may still follow. */
export class OrderUnconfirmedFailure extends AppException {
  override readonly name = 'OrderUnconfirmedFailure';
  constructor(cause?: unknown) {
    const defaultValue = 'The broker has not confirmed your request. Please check your trades before you repeat it.';
    super({ message: { l10NKey: 'order_unconfirmed', defaultValue }, cause });
  }
}

/** Shown while the app searches the broker's records. */
export const outcomeUnknown: L10NMessage = {
  l10NKey: 'order_outcome_unknown',
  defaultValue: 'The connection broke before the broker answered. We are finding out what became of your request. Please do not repeat it.',
};
