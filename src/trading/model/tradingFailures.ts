import { HubFailure } from '../../backend/hub/hubFailures';
import { AppException, type L10NMessage } from '../../core/failures';

/** The trading server answered with a status other than success. */
export class StatusFailure extends HubFailure {
  override readonly name: string = 'StatusFailure';
  /** Member of the call's list of statuses: `errorNoMoney`, `errorBadVolume`, … */
  readonly status: string;
  constructor(status: string, message: L10NMessage | undefined) {
    super(message ? { message } : {});
    this.status = status;
  }
}

/** The connection broke between an order call and its answer: the order may be carried out or not. It is never sent again by itself. */
export class OrderUnknownFailure extends HubFailure {
  override readonly name = 'OrderUnknownFailure';
}

/** The trading server does not let the account in. */
export const refusedLogin = (message: L10NMessage | undefined): AppException => new AppException(message ? { message } : {});
