import { afterAll, beforeEach, describe, expect, it } from 'vitest';
import { testSandbox } from '../testSandbox';

const sandbox = await testSandbox();
const { call, device, pass, signIn } = sandbox;
const me = '/api/personal/v1/current-extended';

beforeEach(async () => void (await call('POST', '/sandbox/reset', {})));
afterAll(sandbox.close);

describe('sign-in', () => {
  it.each([
    ['447700900123', 'Secret123', 200],
    [' Alex@Example.com ', 'Secret123', 200],
    ['alex@example.com', 'secret123', 401],
    ['nobody@example.com', 'Secret123', 404],
  ])('%s with %s: %i', async (login, password, status) => {
    expect((await call('POST', '/api/auth/v1/signin/mobile-user', { login, password })).status).toBe(status);
  });

  it('blocks sign-ins for a minute after ten wrong passwords', async () => {
    const attempt = (password: string) => call('POST', '/api/auth/v1/signin/mobile-user', { login: 'alex@example.com', password });
    for (let i = 0; i < 10; i++) expect((await attempt('Wrong1234')).status).toBe(401);
    expect((await attempt('Secret123')).json.errors.request_rate_limit.code).toBe('request_rate_limit');
    pass(60);
    expect((await attempt('Secret123')).status).toBe(200);
  });
});

describe('tokens', () => {
  it('a device token cannot access data of clients', async () => {
    expect((await call('GET', me, undefined, await device())).status).toBe(401);
    for (const token of [undefined, 'toString', '__proto__']) expect((await call('GET', me, undefined, token)).status).toBe(401);
  });

  it('refreshes an expired access token; a used refresh token works until the new pair is used', async () => {
    const { json: first } = await call('POST', '/api/auth/v1/signin/mobile-user', { login: 'alex@example.com', password: 'Secret123' });
    expect(first.accessTokenExpiry).toBe(
      new Date(Date.parse(first.refreshTokenExpiry) - (30 * 86_400 - 300) * 1000).toISOString().replace('.000', ''),
    );
    pass(300);
    expect((await call('GET', me, undefined, first.accessToken)).status).toBe(401);
    const refresh = (refreshToken: string) => call('POST', '/api/auth/v1/token/refresh', { accessToken: first.accessToken, refreshToken });
    const { json: lost } = await refresh(first.refreshToken);
    pass(86_400);
    const { json: second } = await refresh(first.refreshToken);
    expect((await refresh(lost.refreshToken)).status).toBe(401);
    const { json: third } = await refresh(second.refreshToken);
    expect((await refresh(first.refreshToken)).status).toBe(401);
    expect((await call('GET', me, undefined, third.accessToken)).status).toBe(200);
    expect((await refresh(second.refreshToken)).status).toBe(401);
    expect((await refresh(third.refreshToken)).status).toBe(200);
  });

  it('end with the sign-out of their device', async () => {
    const [{ json: pair }, other] = [
      await call('POST', '/api/auth/v1/signin/mobile-user', { login: 'alex@example.com', password: 'Secret123' }),
      await signIn(),
    ];
    await call('DELETE', '/api/settings/v1/users/device?SerialNumber=dev-1&ApplicationId=1', undefined, pair.accessToken);
    expect((await call('GET', me, undefined, pair.accessToken)).status).toBe(401);
    expect((await call('POST', '/api/auth/v1/token/refresh', pair)).status).toBe(401);
    expect((await call('GET', me, undefined, other)).status).toBe(200);
  });

  it('end with the first use of a later session of the same client on the same device', async () => {
    const enter = async (login: string, deviceSerialNumber: string) =>
      (await call('POST', '/api/auth/v1/signin/mobile-user', { login, password: 'Secret123', deviceSerialNumber })).json;
    const use = async ({ accessToken }: { readonly accessToken: string }) => (await call('GET', me, undefined, accessToken)).status;
    const first = await enter('alex@example.com', 'dev-1');
    const others = [await enter('alex@example.com', 'dev-2'), await enter('lena@example.com', 'dev-1')];
    for (const session of [first, ...others]) expect(await use(session)).toBe(200);
    const next = await enter('alex@example.com', 'dev-1');
    expect([await use(first), await use(next), await use(first)]).toEqual([200, 200, 401]);
    expect((await call('POST', '/api/auth/v1/token/refresh', first)).status).toBe(401);
    // Processed late: the app has repeated it, and uses the other session.
    await enter('alex@example.com', 'dev-1');
    for (const session of [next, ...others]) expect(await use(session)).toBe(200);
  });

  it('the console can expire sessions', async () => {
    const { json: pair } = await call('POST', '/api/auth/v1/signin/mobile-user', { login: 'alex@example.com', password: 'Secret123' });
    await call('POST', '/sandbox/tokens/expire', { refresh: true });
    expect((await call('GET', me, undefined, pair.accessToken)).status).toBe(401);
    expect((await call('POST', '/api/auth/v1/token/refresh', pair)).status).toBe(401);
  });
});

describe('a new password', () => {
  const right = { verificationCode: '123456', oldPassword: 'Secret123', password: 'Better456', passwordConfirmation: 'Better456' };

  it('reports the first error, and consumes the code only when everything is valid', async () => {
    const token = await signIn();
    const other = await signIn();
    const change = (body: object) => call('PUT', '/api/auth/v1/profile/password', { ...right, ...body }, token);
    expect((await change({})).json.errors).toHaveProperty('verificationCode');
    await call('POST', '/api/auth/v1/profile/password-change-request', { languageId: 0, countryId: 826 }, token);
    const cases = [
      [{ verificationCode: '000000', oldPassword: 'x', password: 'x' }, 'verificationCode', 'wrong_verification_code'],
      [{ oldPassword: 'x', password: 'x' }, 'oldPassword', 'incorrect_password'],
      [{ password: 'alllower1' }, 'password', 'invalid_value'],
      [{ password: 'Has Blank1' }, 'password', 'invalid_value'],
      [{ passwordConfirmation: 'Better457' }, 'passwordConfirmation', 'match_restriction'],
    ] as const;
    for (const [body, field, code] of cases) {
      const { status, json } = await change(body);
      expect([status, Object.keys(json.errors), json.errors[field]?.code]).toEqual([400, [field], code]);
    }
    const headers = { 'request-id': 'change-1' };
    const once = () => call('PUT', '/api/auth/v1/profile/password', right, token, headers);
    expect((await once()).status).toBe(200);
    for (const ended of [token, other]) expect((await call('GET', me, undefined, ended)).status).toBe(401);
    // The response was lost: the token of the ended session still brings it, but changes nothing.
    expect((await once()).status).toBe(200);
    expect((await change({ oldPassword: 'Better456' })).status).toBe(401);
    expect(await signIn('alex@example.com', 'Better456')).toBeTruthy();
  });

  it('can be set by phone or e-mail code, each valid for ten minutes', async () => {
    const token = await device();
    const ask = (way: string, body: object) =>
      call('POST', `/api/auth/v1/users/password-recovery-request/${way}`, { languageId: 0, ...body }, token);
    const set = (way: string, body: object, headers = {}) =>
      call(
        'PUT',
        `/api/auth/v1/users/${way}/password`,
        { verificationCode: '123456', newPassword: 'Better456', newPasswordConfirmation: 'Better456', ...body },
        token,
        headers,
      );
    expect((await ask('phone', { phone: '447700900123' })).status).toBe(200);
    expect((await ask('phone', { phone: '440000000000' })).status).toBe(200);
    expect((await call('GET', '/sandbox/codes')).json).toMatchObject([{ receiver: '447700900123', purpose: 'new password' }]);
    expect((await set('phone', { phone: '440000000000' })).status).toBe(404);
    expect((await set('email', { email: 'alex@example.com' })).status).toBe(400);
    for (const _ of ['first', 'repeated'])
      expect((await set('phone', { phone: '447700900123' }, { 'request-id': 'reset-1' })).status).toBe(200);
    await ask('email', { email: 'alex@example.com' });
    pass(600);
    expect((await set('email', { email: 'alex@example.com' })).status).toBe(400);
  });

  it('voids a code after five wrong attempts', async () => {
    const token = await device();
    const contact = { phone: '447700900123' };
    const attempt = async (verificationCode: string) => {
      const body = { verificationCode, newPassword: 'Better456', newPasswordConfirmation: 'Better456', ...contact };
      return (await call('PUT', '/api/auth/v1/users/phone/password', body, token)).status;
    };
    const ask = () => call('POST', '/api/auth/v1/users/password-recovery-request/phone', { languageId: 0, ...contact }, token);
    await ask();
    for (let i = 0; i < 5; i++) expect(await attempt(`00000${i}`)).toBe(400);
    expect(await attempt('123456')).toBe(400);
    await ask();
    expect(await attempt('123456')).toBe(200);
  });

  it('sends at most five codes a minute and ten a day to one contact', async () => {
    const recover = async () =>
      call('POST', '/api/auth/v1/users/password-recovery-request/email', { languageId: 0, email: 'alex@example.com' }, await device());
    const statuses = [];
    for (let i = 0; i < 12; i++) {
      statuses.push((await recover()).status);
      if (i === 5) pass(60);
    }
    expect(statuses).toEqual([200, 200, 200, 200, 200, 400, 200, 200, 200, 200, 200, 400]);
    // Anybody can use up the limit, but not that of a signed-in user.
    expect((await call('POST', '/api/auth/v1/profile/password-change-request', {}, await signIn())).status).toBe(200);
    pass(3600);
    expect((await recover()).json.errors.request_rate_limit.code).toBe('request_rate_limit');
    pass(86_400);
    expect((await recover()).status).toBe(200);
  });
});
