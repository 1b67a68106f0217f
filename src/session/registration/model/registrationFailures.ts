import { HttpsException, namedException } from '../../../backend/http/failures';
import { FieldFailure } from '../../../core/failures';

/** The broker knows no user with this contact. */
export const RegistrationNotFoundException = namedException('RegistrationNotFoundException', { isExpected: true });
export const RegistrationPhoneExistException = namedException('RegistrationPhoneExistException', { isExpected: true });
export const RegistrationEmailExistException = namedException('RegistrationEmailExistException', { isExpected: true });
export const WrongValidationSmsCodeException = namedException('WrongValidationSmsCodeException', { isExpected: true });

/** The lead has expired: the contacts have to be verified again. */
export class LeadEndedFailure extends HttpsException {
  override readonly name = 'LeadEndedFailure';
  override readonly isExpected = true;
  constructor() {
    super({
      message: {
        l10NKey: 'registration_code_expired',
        defaultValue: 'Your verification code has expired. Please continue to get a new one.',
      },
    });
  }
}

/** The broker does not accept residents of this country. */
export const ProhibitedCountryFailure = namedException('ProhibitedCountryFailure', { isExpected: true });

export class PhoneAlreadyRegisteredFailure extends FieldFailure {
  override readonly name = 'PhoneAlreadyRegisteredFailure';
  readonly contact = 'phone';
  constructor() {
    super('phone', { l10NKey: 'registration_phone_error_exist', defaultValue: 'An account with this phone number already exists' });
  }
}

export class EmailAlreadyRegisteredFailure extends FieldFailure {
  override readonly name = 'EmailAlreadyRegisteredFailure';
  readonly contact = 'email';
  constructor() {
    super('email', { l10NKey: 'registration_email_error_exist', defaultValue: 'An account with this email already exists' });
  }
}

/** The contact belongs to an account: signing in is the way on. */
export const isTaken = (error: unknown): error is PhoneAlreadyRegisteredFailure | EmailAlreadyRegisteredFailure =>
  error instanceof PhoneAlreadyRegisteredFailure || error instanceof EmailAlreadyRegisteredFailure;

/** The new account exists, but the broker does not accept its password yet. */
export class AccountCreatedFailure extends FieldFailure {
  override readonly name = 'AccountCreatedFailure';
  constructor() {
    super('password', { l10NKey: 'registration_account_created', defaultValue: 'Your account has been created. Please log in.' });
  }
}
