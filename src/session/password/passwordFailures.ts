import { HttpsException } from '../../backend/http/failures';

export class WrongVerificationCodeException extends HttpsException {
  override readonly name = 'WrongVerificationCodeException';
  override readonly isExpected = true;
}

export class IncorrectPasswordException extends HttpsException {
  override readonly name = 'IncorrectPasswordException';
  override readonly isExpected = true;
}

/** Nobody has registered with this phone number or e-mail address. */
export class ResourceForPasswordChangeNotFoundException extends HttpsException {
  override readonly name = 'ResourceForPasswordChangeNotFoundException';
}
