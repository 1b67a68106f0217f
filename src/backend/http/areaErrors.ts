import { unknownError } from '../../core/failures';
import { isObject } from '../../core/json';
import * as failures from './areaFailures';
import type { Call } from './chain';
import type { HttpsException, HttpsFailureOptions } from './failures';
import type { ApiArea } from './request';
import type { ServerFieldError } from './serverError';

type Build = (options: HttpsFailureOptions, call: Call) => HttpsException;

interface Rule {
  readonly area?: ApiArea;
  readonly method?: string;
  readonly path?: RegExp;
  readonly status?: number;
  /** A field name or an error code of the answer. */
  readonly entry?: string;
  /** The same for the first error alone. */
  readonly firstEntry?: string;
  readonly build: Build;
}

type Failure = new (options: HttpsFailureOptions) => HttpsException;

/** With the broker's message, or with the one given here. */
const as =
  (Type: Failure, l10NKey?: string, defaultValue = ''): Build =>
  (options) =>
    new Type(l10NKey === undefined ? options : { ...options, message: { l10NKey, defaultValue } });

type Entry = readonly [field: string, error: ServerFieldError];

const entriesOf = ({ serverError }: HttpsFailureOptions): readonly Entry[] => [...(serverError?.errors ?? [])];
const matches = (entry: Entry | undefined, word: string): boolean => entry?.[0] === word || entry?.[1].code === word;

/** With the message of the first field error, its parameters filled in. */
const asFirstError =
  (Type: Failure): Build =>
  (options) =>
    new Type({ ...options, message: entriesOf(options)[0]?.[1].message });

const bodyMember = ({ request: { body } }: Call, name: string): unknown => (isObject(body) ? body[name] : undefined);

const passwords = /(?:profile\/password|users\/(?:phone|email)\/password)$/;
const wrongLogin = ['login_password_validation_incorrect_hint', 'User name or password is incorrect. Please try again.'] as const;
const tryAgain = 'Unexpected error, please try again';

/** Which refused call means what. The first rule that fits decides. */
const rules: readonly Rule[] = [
  {
    status: 400,
    entry: 'request_rate_limit',
    build: as(
      failures.RequestRateLimitException,
      'validation_error_request_rate_limit',
      'You have reached request rate limit. Please try again later.',
    ),
  },
  {
    status: 451,
    build: as(
      failures.UnavailableForLegalReasonsException,
      'unavailable_for_legal_reasons_exception',
      'Unavailable for legal reasons. Please contact Customer Support',
    ),
  },
  { area: 'auth', path: /^signin\/mobile-user$/, status: 401, build: as(failures.WrongPasswordException, ...wrongLogin) },
  { area: 'auth', path: /^signin\/mobile-user$/, status: 404, build: as(failures.UserNotFoundException, ...wrongLogin) },
  {
    area: 'auth',
    path: /^token\/refresh$/,
    status: 401,
    build: as(failures.RefreshTokenException, 'refresh_token_exception', "There was a problem in the user's session. Please log in again."),
  },
  { area: 'auth', path: passwords, status: 400, entry: 'verificationCode', build: as(failures.WrongVerificationCodeException) },
  {
    area: 'auth',
    path: passwords,
    status: 400,
    entry: 'incorrect_password',
    build: as(failures.IncorrectPasswordException, 'change_password_incorrect_password_error', 'Incorrect Password'),
  },
  {
    area: 'auth',
    path: /users\/phone\/password$/,
    status: 404,
    build: as(
      failures.ResourceForPasswordChangeNotFoundException,
      'phone_for_password_change_not_found_exception',
      'The account associated with this phone was not found.',
    ),
  },
  {
    area: 'auth',
    path: /users\/email\/password$/,
    status: 404,
    build: as(
      failures.ResourceForPasswordChangeNotFoundException,
      'email_for_password_change_not_found_exception',
      'The account associated with this email was not found.',
    ),
  },
  {
    area: 'auth',
    path: passwords,
    status: 404,
    build: as(failures.ResourceForPasswordChangeNotFoundException, unknownError.l10NKey, unknownError.defaultValue),
  },
  { area: 'personal', path: /^registration$/, status: 404, build: as(failures.RegistrationNotFoundException) },
  {
    area: 'personal',
    path: /^registration$/,
    entry: 'phone_already_exists',
    build: (options, call) => new failures.PhoneAlreadyExistsException(options, bodyMember(call, 'phone')),
  },
  {
    area: 'personal',
    path: /^registration$/,
    entry: 'email_already_exists',
    build: (options, call) => new failures.EmailAlreadyExistsException(options, bodyMember(call, 'email')),
  },
  { area: 'personal', path: /^wallet$/, status: 404, build: as(failures.WalletNotFoundException) },
  {
    area: 'leads',
    path: /^items\/[^/]+\/verify$/,
    status: 400,
    build: as(failures.WrongValidationSmsCodeException, 'validation_code_error', 'Validation code is not valid'),
  },
  {
    area: 'personal',
    path: /^account-deletion-request$/,
    status: 400,
    entry: 'delete_request_already_created',
    build: as(failures.DeleteAccountRequestException, 'validation_error_delete_request_already_created', 'Delete request already created'),
  },
  { area: 'personal', path: /^sign$/, status: 400, entry: 'already_signed', build: as(failures.AlreadySignedException) },
  {
    area: 'personal',
    path: /^inspections$/,
    status: 400,
    entry: 'requested_verification_not_supported_error_code',
    build: as(failures.RequestedVerificationNotSupportedException),
  },
  {
    area: 'trading-accounts',
    method: 'POST',
    path: /^items\/(?:demo|live)$/,
    status: 400,
    build: as(
      failures.TradingAccountsException,
      'validation_error_trading_account_creation_time_interval_limit',
      'You cannot open a new trading account due to the time interval limit. Please try again in 30 seconds.',
    ),
  },
  {
    area: 'payments',
    method: 'POST',
    path: /^deposit$/,
    status: 400,
    firstEntry: 'full_name_invalid',
    build: as(
      failures.UsernameErrorException,
      'validation_error_full_name_invalid',
      'Something went wrong. For more information please contact support team.',
    ),
  },
  { area: 'payments', method: 'POST', path: /^withdrawal$/, status: 400, build: asFirstError(failures.WithdrawalException) },
  {
    area: 'notifications',
    path: /^notifications\/stats$/,
    build: as(failures.GetNotificationStatsException, 'get_notifications_stats_error', tryAgain),
  },
  {
    area: 'notifications',
    method: 'GET',
    path: /^notifications\//,
    build: as(failures.GetNotificationsListException, 'get_notifications_error', tryAgain),
  },
  {
    area: 'notifications',
    method: 'PATCH',
    path: /^notifications\/./,
    build: as(failures.MarkNotificationAsReadException, 'mark_notification_as_read_error', tryAgain),
  },
  {
    area: 'news',
    path: /^posts/,
    status: 404,
    build: as(failures.NewsNotFoundException, 'empty_news_list_message', 'No news records match the filtering conditions.'),
  },
];

function fits(rule: Rule, { request, method }: Call, options: HttpsFailureOptions): boolean {
  const entries = entriesOf(options);
  return (
    (rule.area ?? request.area) === request.area &&
    (rule.method ?? method) === method &&
    (rule.status ?? options.status) === options.status &&
    (rule.path?.test(request.path) ?? true) &&
    (rule.entry === undefined || entries.some((entry) => matches(entry, rule.entry ?? ''))) &&
    (rule.firstEntry === undefined || matches(entries[0], rule.firstEntry))
  );
}

/** The failure that this refused call stands for; none when the call has no reading of its own. */
export const areaFailure = (call: Call, options: HttpsFailureOptions): HttpsException | undefined =>
  rules.find((rule) => fits(rule, call, options))?.build(options, call);
