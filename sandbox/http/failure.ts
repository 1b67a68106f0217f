import { randomUUID } from 'node:crypto';
import { STATUS_CODES } from 'node:http';

const texts: Readonly<Record<string, string>> = {
  already_signed: 'The application is already signed.',
  account_not_found: 'Account not found.',
  country_id_prohibited: 'Country is prohibited.',
  delete_request_already_created: 'Delete request already created',
  document_already_exists: 'Document already exists.',
  email_already_exists: 'Email address is already in use.',
  file_max_count_restriction: 'Too many files.',
  file_max_size_restriction: 'File size is too large.',
  full_name_invalid: 'Something went wrong. For more information please contact support team.',
  incorrect_document_category: 'Incorrect document category.',
  incorrect_document_type: 'Incorrect document type.',
  incorrect_password: 'Incorrect password.',
  invalid_amount: 'Invalid amount.',
  invalid_balance: 'Invalid balance.',
  invalid_leverage: 'Invalid leverage.',
  invalid_value: 'Invalid value.',
  lead_not_found: 'Your profile was not found. Please register an account.',
  match_restriction: 'Expressions do not match.',
  min_max_restriction: 'Must be between {min} and {max}.',
  not_null_restriction: '{attribute} is required.',
  prohibited_restriction: 'Current login is not allowed to provide {attribute}.',
  phone_already_exists: 'Phone number is already in use.',
  request_rate_limit: 'You have reached request rate limit. Please try again later.',
  requested_verification_not_supported_error_code: 'Requested verification not supported for account.',
  trading_account_creation_time_interval_limit:
    'You cannot open a new trading account due to the time interval limit. Please try again in 30 seconds.',
  trading_account_type_unavailable: 'Trading account type is unavailable.',
  wrong_verification_code: 'Invalid verification code.',
};

const keys: Readonly<Record<string, string>> = { already_signed: '', incorrect_password: 'change_password_incorrect_password_error' };

type Parameters = Readonly<Record<string, string>>;

export type FailureParts = ConstructorParameters<typeof Failure>;

/** A call that fails with an HTTP status and the documented error body. */
export class Failure extends Error {
  readonly status: number;
  readonly field: string | undefined;
  readonly code: string | undefined;
  readonly parameters: Parameters | undefined;

  constructor(status: number, message = STATUS_CODES[status] ?? 'Error', field?: string, code?: string, parameters?: Parameters) {
    super(message);
    this.status = status;
    this.field = field;
    this.code = code;
    this.parameters = parameters;
  }

  /** An error of one field; errors without a field use their code as the key. */
  static field(field: string, code: string, parameters?: Parameters): Failure {
    const message = (texts[code] ?? 'Invalid value.').replace(/\{(\w+)\}/g, (_, name: string) => parameters?.[name] ?? name);
    return new Failure(400, message, field, code, parameters);
  }

  static code(code: string): Failure {
    return Failure.field(code, code);
  }

  /** What it was made of. */
  get parts(): FailureParts {
    return [this.status, this.message, this.field, this.code, this.parameters];
  }

  get body(): object {
    const key = this.code === undefined ? '' : (keys[this.code] ?? `validation_error_${this.code}`);
    const text = { message: this.message, messageLocalization: { key } };
    const errors =
      this.field === undefined || this.code === undefined
        ? {}
        : { [this.field]: { ...text, code: this.code, ...(this.parameters && { parameters: this.parameters }) } };
    return { status: this.status, ...text, ...(this.status === 400 && { errors }), traceId: randomUUID(), version: '1' };
  }
}
