import { AppException, noAnswer } from '../../core/failures';
import { outage } from '../http/outage';

/** A hub refused a call or could not be reached. */
export class HubFailure extends AppException {
  override readonly name: string = 'HubFailure';
}

/** The hub refuses the account. */
export class LoginFailure extends HubFailure {
  override readonly name = 'LoginFailure';
}

/** There was no connection within the timeout. Nothing was sent. */
export class HubUnavailableFailure extends HubFailure {
  override readonly name = 'HubUnavailableFailure';
  override readonly isExpected = true;
  override readonly isPassing = true;
  constructor(cause?: unknown) {
    super({ message: outage(), cause });
  }
}

/** The call was sent, but no response arrived. */
export class AnswerLostFailure extends HubFailure {
  override readonly name = 'AnswerLostFailure';
  override readonly isPassing = true;
  constructor({ cause }: { readonly cause?: unknown } = {}) {
    super({ message: noAnswer, cause });
  }
}
