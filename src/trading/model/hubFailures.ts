import { AppException, type L10NMessage } from '../../core/failures';

/** The trading server refused a call or could not be asked. */
export class HubFailure extends AppException {
  override readonly name: string = 'HubFailure';
}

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

/** The trading server does not let the account in. */
export class LoginFailure extends HubFailure {
  override readonly name = 'LoginFailure';
}

/** There is no connection, and none came in time. Nothing was sent. */
export class HubUnavailableFailure extends HubFailure {
  override readonly name = 'HubUnavailableFailure';
  constructor(cause?: unknown) {
    super({ message: { l10NKey: 'no_internet_connection_exception', defaultValue: 'No Internet Connection' }, cause });
  }
}

/** A call was sent and its answer never came. */
export class AnswerLostFailure extends HubFailure {
  override readonly name = 'AnswerLostFailure';
}

/** The connection broke between an order call and its answer: the order may be carried out or not. It is never sent again by itself. */
export class OrderUnknownFailure extends HubFailure {
  override readonly name = 'OrderUnknownFailure';
}
