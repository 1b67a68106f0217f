import { FieldFailure } from '../../core/failures';

/** No number of its country has this form. */
export class InvalidPhoneFailure extends FieldFailure {
  override readonly name = 'InvalidPhoneFailure';
  constructor() {
    super('phone', { l10NKey: 'phone_validation_not_valid', defaultValue: 'This field requires a valid phone number.' });
  }
}
