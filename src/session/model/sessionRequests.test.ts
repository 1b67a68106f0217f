import { describe, expect, it, vi } from 'vitest';
import { RefreshTokenException } from '../../backend/http/failures';
import { json, testClient } from '../../testing/testClient';
import { SessionRequests } from './sessionRequests';
import { isExpired, readTokenPair } from './tokens';

const minute = 60_000;
const pair = (expiry: string | undefined) => ({
  accessToken: 'a',
  accessTokenExpiry: expiry,
  refreshToken: 'r',
  refreshTokenExpiry: '2026-04-01T09:30:00Z',
});

const refresh = (answer: () => Response) =>
  new SessionRequests(
    () => testClient(answer).client,
    async () => 'dev-1',
  ).refresh(readTokenPair(pair(undefined)));

const rateLimit = { status: 400, errors: { request_rate_limit: { code: 'request_rate_limit', message: 'Too many' } } };

describe('a token refresh answered with', () => {
  it.each<[number, object, boolean]>([
    [401, {}, true],
    [403, { traceId: '5f0c' }, true],
    [400, { traceId: '5f0c' }, true],
    [403, { message: 'Forbidden' }, false],
    [400, {}, false],
    [400, { ...rateLimit, traceId: '5f0c' }, false],
    [429, {}, false],
    [503, {}, false],
    [200, {}, false],
  ])('%i %j: ends the session = %s', async (status, body, isOver) => {
    const failure = await refresh(() => json(body, { status })).catch((error: unknown) => error);
    expect(failure).toBeInstanceOf(Error);
    expect(failure instanceof RefreshTokenException).toBe(isOver);
  });
});

it('signs in although the first response is lost', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const answers = [new Promise<Response>(() => undefined), json(pair('2026-03-02T10:30:00Z'))];
  const { client } = testClient(() => answers.shift() ?? json({}));
  const signedIn = new SessionRequests(
    () => client,
    async () => 'dev-1',
  ).signIn('alex', 'Secret123');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await signedIn).toMatchObject({ accessToken: 'a' });
  vi.useRealTimers();
});

it.each([
  ['a clock that runs a day ahead', '2026-03-01T09:35:00Z', 3 * minute, 4 * minute + 1],
  ['a right clock', '2026-03-02T10:30:00Z', 58 * minute, 59 * minute + 1],
  ['no expiry', undefined, undefined, 0],
])('a new token lives from its arrival on, on a device with %s', async (_, expiry, valid, over) => {
  vi.useFakeTimers({ now: Date.parse('2026-03-02T09:30:00Z'), toFake: ['Date'] });
  const token = await refresh(() => json(pair(expiry)));
  for (const [age, isOver] of [[valid, false] as const, [over, true] as const]) {
    if (age === undefined) continue;
    vi.setSystemTime(Date.parse('2026-03-02T09:30:00Z') + age);
    expect(isExpired(token)).toBe(isOver);
  }
  vi.useRealTimers();
});
