import { AppException, noAnswer } from '../../core/failures';
import { outage } from '../http/outage';

type FailureOptions = NonNullable<ConstructorParameters<typeof AppException>[0]>;

/** A hub refused a call or could not be reached. `name` is what support searches the log for. */
export class HubFailure extends AppException {
  override readonly name: string;
  constructor({ name = 'HubFailure', ...options }: FailureOptions & { readonly name?: string | undefined } = {}) {
    super(options);
    this.name = name;
  }
}

/** The hub refuses the account. */
export class UserLoginFailure extends HubFailure {
  override readonly name = 'UserLoginFailure';
}

/** The broker has disabled the account. */
export class DisabledAccountFailure extends UserLoginFailure {
  override readonly isExpected = true;
}

/** There was no connection within the timeout. Nothing was sent. */
export class HubUnavailableFailure extends HubFailure {
  override readonly name = 'HubUnavailableFailure';
  override readonly isExpected = true;
  override readonly isTransient = true;
  constructor(cause?: unknown) {
    super({ message: outage(), cause });
  }
}

/** The call was sent, but no response arrived. */
export class AnswerLostFailure extends HubFailure {
  override readonly name = 'AnswerLostFailure';
  override readonly isTransient = true;
  constructor({ cause }: { readonly cause?: unknown } = {}) {
    super({ message: noAnswer, cause });
  }
}
