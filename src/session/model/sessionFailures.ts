import { namedException } from '../../backend/http/failures';
import { AppException } from '../../core/failures';

/** The session has ended during the operation, so its result is dropped. */
export class SessionEndedFailure extends AppException {
  override readonly name = 'SessionEndedFailure';
  override readonly isExpected = true;
  constructor() {
    super({
      message: { l10NKey: 'refresh_token_exception', defaultValue: "There was a problem in the user's session. Please log in again." },
    });
  }
}

/** The access code was wrong too often. */
export class TooManyCodesFailure extends AppException {
  override readonly name = 'TooManyCodesFailure';
  override readonly isExpected = true;
  constructor() {
    super({
      message: { l10NKey: 'access_code_used_up', defaultValue: 'Too many wrong codes. Please log in with your password.' },
    });
  }
}

/** The access code or biometrics was to be changed without confirmation. */
export class NotConfirmedFailure extends AppException {
  override readonly name = 'NotConfirmedFailure';
}

export const WrongPasswordException = namedException('WrongPasswordException', { isExpected: true, logged: 'Wrong password' });
export const UserNotFoundException = namedException('UserNotFoundException', { isExpected: true, logged: 'User not found' });
export const WalletNotFoundException = namedException('WalletNotFoundException');
export const DeleteAccountRequestException = namedException('DeleteAccountReqestException');
