import { AppException, type L10NMessage } from '../../core/failures';

/** The connection broke before the response, and the broker's records show that the request was not executed. */
export class NotCarriedOutFailure extends AppException {
  override readonly name = 'NotCarriedOutFailure';
  constructor(cause: unknown) {
    const defaultValue = 'The connection broke before your request reached the broker. Nothing was changed.';
    super({ message: { l10NKey: 'order_not_carried_out', defaultValue }, cause });
  }
}

/** Shown while the app searches the broker's records. */
export const outcomeUnknown: L10NMessage = {
  l10NKey: 'order_outcome_unknown',
  defaultValue: 'The connection broke before the broker answered. We are finding out what became of your request. Please do not repeat it.',
};
