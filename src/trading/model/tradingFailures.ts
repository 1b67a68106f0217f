import { HubFailure } from '../../backend/hub/hubFailures';
import { AppException, type L10NMessage } from '../../core/failures';

/** The trading server answered with an error status. */
export class StatusFailure extends HubFailure {
  /** Name of the status: `errorNoMoney`, `errorBadVolume`, … */
  readonly status: string;
  constructor(status: string, message: L10NMessage | undefined, name = 'StatusFailure') {
    super({ ...(message && { message }), name });
    this.status = status;
  }
}

/** There was no connection in time. The order was not sent and never will be. */
export class OrderNotSentFailure extends HubFailure {
  override readonly name = 'OrderNotSentFailure';
  override readonly isExpected = true;
  constructor(cause?: unknown) {
    const defaultValue = 'The connection is too slow or interrupted, so your request was not sent. Nothing was changed.';
    super({ message: { l10NKey: 'order_not_sent', defaultValue }, cause });
  }
}

/** The connection broke before the response to an order: it may or may not be executed. Never retried automatically. */
export class OrderUnknownFailure extends HubFailure {
  override readonly name = 'OrderUnknownFailure';
}

/** The trading server refuses the account. */
export const refusedLogin = (message: L10NMessage | undefined): AppException => new AppException(message ? { message } : {});
