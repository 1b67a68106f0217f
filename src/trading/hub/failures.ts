import { AppException, type L10NMessage } from '../../app/core/failures';

/** The trading server refused a call or could not be asked. */
export class HubFailure extends AppException {
  override readonly name: string = 'HubFailure';
}

/** A refused order, with the member of the call's list of statuses (`errorNoMoney`, …). */
export class OrderRefusedFailure extends HubFailure {
  override readonly name = 'OrderRefusedFailure';
  readonly status: string;
  constructor(status: string, message: L10NMessage | undefined) {
    super(message ? { message } : {});
    this.status = status;
  }
}

/** The connection broke between an order call and its answer: the order may exist or not. It is never sent again by itself. */
export class OrderUnknownFailure extends HubFailure {
  override readonly name = 'OrderUnknownFailure';
}

/** No connection within the time that a call waits for one. Nothing was sent. */
export class HubUnavailableFailure extends HubFailure {
  override readonly name = 'HubUnavailableFailure';
}
