import { HubFailure } from '../../backend/hub/hubFailures';
import { AppException, type L10NMessage } from '../../core/failures';

/** The trading server has read the call and refused it: nothing was changed. */
export class RefusedFailure extends HubFailure {}

/** The trading server answered with an error status. */
export class StatusFailure extends RefusedFailure {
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

/** The price on screen was old, and the current one is another. The order was not sent. */
export class PriceChangedFailure extends HubFailure {
  override readonly name = 'PriceChangedFailure';
  override readonly isExpected = true;
  constructor() {
    const defaultValue = 'The price has changed, so your order was not sent. Please check the new price.';
    super({ message: { l10NKey: 'order_price_changed', defaultValue } });
  }
}

/** There was no readable response to an order: it may or may not be executed. Never retried automatically. */
export class OrderAnswerLostFailure extends HubFailure {
  override readonly name = 'OrderAnswerLostFailure';
}

/** No response has arrived, and the broker's records do not show the outcome in time. It may still follow. */
export class OrderUnconfirmedFailure extends AppException {
  override readonly name = 'OrderUnconfirmedFailure';
  override readonly isOutcome = true;
  constructor(cause?: unknown) {
    const defaultValue = 'The broker has not confirmed your request. Please check your portfolio before you repeat it.';
    super({ message: { l10NKey: 'order_unconfirmed', defaultValue }, cause });
  }
}

/** Shown while the app searches the broker's records. */
export const outcomeUnknown: L10NMessage = {
  l10NKey: 'order_outcome_unknown',
  defaultValue: 'We are finding out what became of your request. Please do not repeat it.',
};

/** The trading server refuses the account. */
export const refusedLogin = (message: L10NMessage | undefined): AppException => new AppException(message ? { message } : {});
