import { expect, it } from 'vitest';
import { fieldError } from './failures';
import type { ApiRequest, HttpMethod } from './request';
import { json, testClient } from '../../testing/testClient';

type Errors = Readonly<Record<string, Readonly<Record<string, unknown>>>>;

const cases: readonly [HttpMethod, `${ApiRequest['area']} ${string}`, number, Errors | undefined, string, string][] = [
  ['POST', 'auth signin/mobile-user', 401, undefined, 'WrongPasswordException', 'login_password_validation_incorrect_hint'],
  ['POST', 'auth signin/mobile-user', 404, undefined, 'UserNotFoundException', 'login_password_validation_incorrect_hint'],
  ['POST', 'auth signin/mobile-user', 400, { request_rate_limit: {} }, 'RequestRateLimitException', 'validation_error_request_rate_limit'],
  ['POST', 'auth token/refresh', 401, undefined, 'RefreshTokenException', 'refresh_token_exception'],
  ['GET', 'personal wallet', 451, undefined, 'UnavailableForLegalReasonsException', 'unavailable_for_legal_reasons_exception'],
  ['PUT', 'auth profile/password', 400, { verificationCode: {} }, 'WrongVerificationCodeException', 'server_key'],
  [
    'PUT',
    'auth profile/password',
    400,
    { oldPassword: { code: 'incorrect_password' } },
    'IncorrectPasswordException',
    'change_password_incorrect_password_error',
  ],
  ['POST', 'auth profile/password-change-request', 400, { verificationCode: {} }, 'HttpsException', 'server_key'],
  [
    'PUT',
    'auth users/phone/password',
    404,
    undefined,
    'ResourceForPasswordChangeNotFoundException',
    'phone_for_password_change_not_found_exception',
  ],
  ['PUT', 'auth profile/password', 404, undefined, 'ResourceForPasswordChangeNotFoundException', 'unknown_error'],
  ['HEAD', 'personal registration', 404, undefined, 'RegistrationNotFoundException', 'unknown_error'],
  ['POST', 'personal registration', 400, { phone: { code: 'phone_already_exists' } }, 'PhoneAlreadyExistsException', 'server_key'],
  ['POST', 'leads items/l-1/verify', 400, undefined, 'WrongValidationSmsCodeException', 'validation_code_error'],
  [
    'POST',
    'payments deposit',
    400,
    { name: { code: 'full_name_invalid' } },
    'UsernameErrorException',
    'validation_error_full_name_invalid',
  ],
  ['POST', 'payments deposit', 400, { amount: {}, name: { code: 'full_name_invalid' } }, 'HttpsException', 'server_key'],
  ['POST', 'payments withdrawal', 400, { amount: { messageLocalization: { key: 'amount_key' } } }, 'WithdrawalException', 'amount_key'],
  ['GET', 'notifications notifications/stats', 500, undefined, 'GetNotificationStatsException', 'get_notifications_stats_error'],
  ['GET', 'notifications notifications/', 500, undefined, 'GetNotificationsListException', 'get_notifications_error'],
  ['PATCH', 'notifications notifications/n-1', 500, undefined, 'MarkNotificationAsReadException', 'mark_notification_as_read_error'],
  ['GET', 'news posts', 404, undefined, 'NewsNotFoundException', 'empty_news_list_message'],
];

it.each(cases)('%s %s, %i, %j: %s', async (method, target, status, errors, name, l10NKey) => {
  const [area, path] = target.split(' ') as [ApiRequest['area'], string];
  const body = { status, message: 'Text', messageLocalization: { key: 'server_key' }, errors, traceId: 't-1', version: '1' };
  const { client } = testClient(() => (method === 'HEAD' ? new Response(null, { status }) : json(body, { status })));
  const failure = await client.send({ area, path, method, bearer: 'none' }, () => undefined).catch((error: unknown) => error);
  expect(failure).toMatchObject({ name, status, l10n: { l10NKey } });
  for (const field of Object.keys(errors ?? {})) expect(fieldError(failure, field)).toBeDefined();
});
