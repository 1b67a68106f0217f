import { digitsOf, fullPhone, normalEmail } from '../clients/clients';
import type { Client } from '../clients/state';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import type { Routes } from '../http/routes';
import type { World } from '../world';

export function authRoutes(routes: Routes, { clients, codes, limits, sessions, isNew }: World): void {
  routes.open('POST', '/api/auth/v1/signin/device', ({ body }) => sessions.device(body.text('deviceSerialNumber')));

  routes.open('POST', '/api/auth/v1/signin/mobile-user', ({ body }) => {
    const login = body.text('login');
    const password = body.text('password');
    const client = clients.byLogin(login);
    if (!client) throw new Failure(404);
    if (limits.passwords.reached(client.id)) throw Failure.code('request_rate_limit');
    if (isNew(client)) throw new Failure(401);
    if (client.password !== password) {
      limits.passwords.count(client.id);
      throw new Failure(401);
    }
    return sessions.signIn(client.id, body.maybe('deviceSerialNumber', body.text));
  });

  routes.open('POST', '/api/auth/v1/token/refresh', ({ body }) => {
    const pair = sessions.refresh(body.text('refreshToken'));
    if (!pair) throw new Failure(401);
    return pair;
  });

  /** Unknown contacts get none, but the same response. `counted`: what the limit is for. */
  const sendCode = (contacts: readonly string[], client: Client | undefined, counted = contacts): undefined => {
    if (counted.some((each) => limits.codes.reached(each))) throw Failure.code('request_rate_limit');
    for (const each of counted) limits.codes.count(each);
    if (client) codes.send('new password', contacts);
  };

  routes.user('POST', '/api/auth/v1/profile/password-change-request', ({ client }) =>
    // Strangers can use up the limit of a contact.
    sendCode(receiversOf(client), client, [client.id]),
  );

  routes.device('POST', '/api/auth/v1/users/password-recovery-request/phone', ({ body }) => {
    const phone = digitsOf(body.text('phone'));
    sendCode([phone], clients.byPhone(phone));
  });

  routes.device('POST', '/api/auth/v1/users/password-recovery-request/email', ({ body }) => {
    const email = normalEmail(body.text('email'));
    sendCode([email], clients.byEmail(email));
  });

  const setPassword = (client: Client | undefined, receivers: readonly string[], body: Fields, names: Names): void => {
    const [code, password, confirmation] = [body.text('verificationCode'), body.text(names.password), body.text(names.confirmation)];
    if (!client) throw new Failure(404);
    if (!codes.check('new password', receivers, code)) throw Failure.field('verificationCode', 'wrong_verification_code');
    if (names.old && body.text(names.old) !== client.password) throw Failure.field(names.old, 'incorrect_password');
    if (!isGoodPassword(password)) throw Failure.field(names.password, 'invalid_value');
    if (confirmation !== password) throw Failure.field(names.confirmation, 'match_restriction');
    codes.use('new password', receivers);
    client.password = password;
  };

  routes.user('PUT', '/api/auth/v1/profile/password', ({ client, body }) => {
    setPassword(client, receiversOf(client), body, { password: 'password', confirmation: 'passwordConfirmation', old: 'oldPassword' });
    sessions.endAll(client.id);
  });

  const recovery: Names = { password: 'newPassword', confirmation: 'newPasswordConfirmation' };

  routes.deviceOnce('PUT', '/api/auth/v1/users/phone/password', ({ body }) => {
    const phone = digitsOf(body.text('phone'));
    const client = clients.byPhone(phone);
    setPassword(client, [phone], body, recovery);
    if (client) sessions.endAll(client.id);
  });

  routes.deviceOnce('PUT', '/api/auth/v1/users/email/password', ({ body }) => {
    const email = normalEmail(body.text('email'));
    const client = clients.byEmail(email);
    setPassword(client, [email], body, recovery);
    if (client) sessions.endAll(client.id);
  });
}

interface Names {
  readonly password: string;
  readonly confirmation: string;
  readonly old?: string;
}

function receiversOf(client: Client): string[] {
  return [fullPhone(client), client.email];
}

export function isGoodPassword(password: string): boolean {
  return /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z])[^\s<>&]{8,16}$/.test(password);
}
