import { AppException } from '../../core/failures';

/** A hub refused a call or could not be asked. */
export class HubFailure extends AppException {
  override readonly name: string = 'HubFailure';
}

/** The hub does not let the account in. */
export class LoginFailure extends HubFailure {
  override readonly name = 'LoginFailure';
}

/** There is no connection, and none came in time. Nothing was sent. */
export class HubUnavailableFailure extends HubFailure {
  override readonly name = 'HubUnavailableFailure';
  override readonly isExpected = true;
  constructor(cause?: unknown) {
    super({ message: { l10NKey: 'no_internet_connection_exception', defaultValue: 'No Internet Connection' }, cause });
  }
}

/** A call was sent and its answer never came. */
export class AnswerLostFailure extends HubFailure {
  override readonly name = 'AnswerLostFailure';
}
