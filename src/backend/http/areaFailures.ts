import { HttpsException, type HttpsFailureOptions } from './failures';

/** Failures that a feature tells apart by their type. */

export class RequestRateLimitException extends HttpsException {
  override readonly name = 'RequestRateLimitException';
}

export class UnavailableForLegalReasonsException extends HttpsException {
  override readonly name = 'UnavailableForLegalReasonsException';
}

export class WrongPasswordException extends HttpsException {
  override readonly name = 'WrongPasswordException';
}

export class UserNotFoundException extends HttpsException {
  override readonly name = 'UserNotFoundException';
}

/** The session is over: the user signs in again. */
export class RefreshTokenException extends HttpsException {
  override readonly name = 'RefreshTokenException';
}

export class WrongVerificationCodeException extends HttpsException {
  override readonly name = 'WrongVerificationCodeException';
}

export class IncorrectPasswordException extends HttpsException {
  override readonly name = 'IncorrectPasswordException';
}

export class ResourceForPasswordChangeNotFoundException extends HttpsException {
  override readonly name = 'ResourceForPasswordChangeNotFoundException';
}

export class RegistrationNotFoundException extends HttpsException {
  override readonly name = 'RegistrationNotFoundException';
}

/** The contact that is taken already, as it was sent. */
class ContactExistsException extends HttpsException {
  readonly contact: string;
  constructor(options: HttpsFailureOptions, contact: unknown) {
    super(options);
    this.contact = typeof contact === 'string' ? contact : '';
  }
}

export class PhoneAlreadyExistsException extends ContactExistsException {
  override readonly name = 'PhoneAlreadyExistsException';
}

export class EmailAlreadyExistsException extends ContactExistsException {
  override readonly name = 'EmailAlreadyExistsException';
}

export class WalletNotFoundException extends HttpsException {
  override readonly name = 'WalletNotFoundException';
}

export class WrongValidationSmsCodeException extends HttpsException {
  override readonly name = 'WrongValidationSmsCodeException';
}

export class DeleteAccountRequestException extends HttpsException {
  override readonly name = 'DeleteAccountRequestException';
}

export class AlreadySignedException extends HttpsException {
  override readonly name = 'AlreadySignedException';
}

export class RequestedVerificationNotSupportedException extends HttpsException {
  override readonly name = 'RequestedVerificationNotSupportedException';
}

export class TradingAccountsException extends HttpsException {
  override readonly name = 'TradingAccountsException';
}

export class UsernameErrorException extends HttpsException {
  override readonly name = 'UsernameErrorException';
}

export class WithdrawalException extends HttpsException {
  override readonly name = 'WithdrawalException';
}

export class GetNotificationStatsException extends HttpsException {
  override readonly name = 'GetNotificationStatsException';
}

export class GetNotificationsListException extends HttpsException {
  override readonly name = 'GetNotificationsListException';
}

export class MarkNotificationAsReadException extends HttpsException {
  override readonly name = 'MarkNotificationAsReadException';
}

export class NewsNotFoundException extends HttpsException {
  override readonly name = 'NewsNotFoundException';
}
