import * as fc from 'fast-check';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { delay } from '../../core/async/delay';
import { serviceUnavailable, unknownError } from '../../core/failures';
import { optionalList, optionalTime, required } from '../../core/wire/json';
import { requiredDecimal } from '../../core/wire/readDecimal';
import { json, testClient } from '../../testing/testClient';
import { isAnswerLost } from './callOutcome';
import { HttpsException, NetworkUnavailableFailure, RequestCanceledException, ResponseTransformException } from './failures';
import type { ApiRequest } from './request';

const asIs = (data: unknown): unknown => data;
const read: ApiRequest = { area: 'personal', path: 'current-extended', bearer: 'user' };
const deposit: ApiRequest = { area: 'payments', path: 'deposit', version: 'v2', method: 'POST', body: { amount: '10' }, bearer: 'user' };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a call', () => {
  it('sends its URL, headers and body', async () => {
    const { client, fetched } = testClient(() => json({ id: 7 }));
    const body = { name: '', count: 0, none: null, missing: undefined };
    const query = { Page: 1, Language: '', Type: null, q: 'a&b' };
    expect(await client.send({ ...deposit, body, query }, asIs)).toEqual({ id: 7 });
    const [url, { method, headers, body: sent }] = fetched.mock.calls[0] ?? expect.fail();
    expect([method, url, sent]).toEqual(['POST', '/api/payments/v2/deposit?Page=1&Language=&q=a%26b', '{"name":"","count":0}']);
    expect(Object.fromEntries(headers)).toMatchObject({
      appversion: '3.23.0',
      buildversion: '8449',
      'x-tenant-name': 'qrv',
      'accept-language': 'es-MX',
      authorization: 'Bearer user-1',
      'content-type': 'application/json',
      'request-id': headers.get('X-Request-ID'),
    });
  });

  it('is deduplicated while it runs, and sent again afterwards', async () => {
    const { client, fetched } = testClient(async () => json({}));
    await Promise.all(Array.from({ length: 100 }, () => client.send(read, asIs)));
    expect(fetched).toHaveBeenCalledTimes(1);
    await client.send(read, asIs);
    expect(fetched).toHaveBeenCalledTimes(2);
    await Promise.all([client.send(deposit, asIs), client.send({ ...deposit, body: { amount: '11' } }, asIs)]);
    expect(fetched).toHaveBeenCalledTimes(4);
  });

  it('requested after a mutation does not use an older response, and the older one does not overwrite it', async () => {
    let balance = 100;
    const { client, fetched } = testClient(async (_, { method }) => {
      if (method === 'POST') balance = 90;
      const answer = json(balance);
      // The first request is the slowest.
      await new Promise((resolve) => setTimeout(resolve, fetched.mock.calls.length === 1 ? 900 : 100));
      return answer;
    });
    const seen: unknown[] = [];
    const look = () => client.send(read, asIs).then((data) => seen.push(data));
    const before = look();
    const after = client.send(deposit, asIs).then(() => Promise.all([look(), look()]));
    await vi.advanceTimersByTimeAsync(1000);
    await Promise.all([before, after]);
    expect(seen).toEqual([90, 90, 90]);
    expect(fetched).toHaveBeenCalledTimes(3);
  });

  it('uses a prefetched response once, only while it is fresh and only for the same user', async () => {
    const { client, fetched } = testClient(async () => json({}));
    const callsOf = async (wait: number): Promise<number> => {
      fetched.mockClear();
      await client.prefetch(read, asIs);
      await vi.advanceTimersByTimeAsync(wait);
      await client.send(read, asIs);
      return fetched.mock.calls.length;
    };
    expect(await callsOf(50_000)).toBe(1);
    await client.send(read, asIs);
    expect(fetched).toHaveBeenCalledTimes(2);
    expect(await callsOf(60_000)).toBe(2);
    await client.prefetch(read, asIs);
    client.forgetUser();
    fetched.mockClear();
    await client.send(read, asIs);
    expect(fetched).toHaveBeenCalledTimes(1);
  });

  it('times out together with its deduplicated callers', async () => {
    const { client, fetched } = testClient(() => new Promise(() => undefined));
    const all = Promise.allSettled([client.send(read, asIs), client.send(read, asIs)]);
    await vi.advanceTimersByTimeAsync(70_000);
    expect((await all).map((each) => each.status)).toEqual(['rejected', 'rejected']);
    expect(fetched).toHaveBeenCalledTimes(2);
    void client.send(read, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(0);
    expect(fetched).toHaveBeenCalledTimes(3);
  });

  it.each([
    ['lost', [1e6, 1000], 11_000],
    ['slow', [30_000, 30_000], 40_000],
  ])('that reads is sent again when its response is %s', async (_, [...times], total) => {
    const { client } = testClient(() => new Promise((resolve) => setTimeout(() => resolve(json('here')), times.shift())));
    const reply = client.send(read, asIs);
    await vi.advanceTimersByTimeAsync(total);
    expect(await reply).toBe('here');
  });

  it.each<[string, Partial<ApiRequest>, number, number]>([
    ['repeatable, overloaded broker', { retries: 3 }, 503, 4],
    ['repeatable, broken broker', { retries: 3 }, 500, 1],
    ['money, overloaded broker', deposit, 503, 1],
    ['money, broker that does not answer', deposit, 0, 1],
  ])('%s', async (_, request, status, expected) => {
    const { client, fetched } = testClient(() => (status ? json({}, { status }) : new Promise(() => undefined)));
    const end = client.send({ ...read, ...request }, asIs).catch((error: unknown) => error);
    await vi.advanceTimersByTimeAsync(300_000);
    expect(await end).toBeInstanceOf(HttpsException);
    expect(fetched).toHaveBeenCalledTimes(expected);
  });
});

describe('an idempotent call', () => {
  const payment: ApiRequest = { ...deposit, requestId: 'payment-1' };
  const broken = { status: 500, message: 'Internal Server Error', traceId: 'trace-1' };
  const hang = () => new Promise<Response>(() => undefined);

  it.each<[string, () => Response | Promise<Response>]>([
    ['the connection breaks', () => Promise.reject(new TypeError('Failed to fetch'))],
    ['there is no response within 10 seconds', hang],
    ['a gateway responds instead of the broker', () => new Response('<html>', { status: 504 })],
    ['a gateway sends an error of its own', () => json({ message: 'upstream' }, { status: 500 })],
    ['the response is unreadable', () => new Response('<html>')],
  ])('is retried with the same id when %s', async (_, lose) => {
    const { client, fetched } = testClient(() => (fetched.mock.calls.length < 4 ? lose() : json({ id: 7 })));
    const answer = client.send(payment, asIs);
    await vi.advanceTimersByTimeAsync(70_000);
    expect(await answer).toEqual({ id: 7 });
    expect(fetched.mock.calls.map(([, { headers }]) => headers.get('Request-ID'))).toEqual(Array(4).fill('payment-1'));
  });

  it('ends with any response of the broker; after a lost one only with a final refusal', async () => {
    const answers = [json(broken, { status: 500 })];
    const { client, fetched } = testClient(() => answers.shift() ?? json({}));
    await expect(client.send(payment, asIs)).rejects.toMatchObject({ status: 500 });
    expect(fetched).toHaveBeenCalledTimes(1);
    const others = [429, 500, 503].map((status) => json(broken, { status }));
    answers.push(new Response('', { status: 504 }), ...others, new Response('', { status: 403 }), json(broken, { status: 400 }));
    const refused = expect(client.send(payment, asIs)).rejects.toMatchObject({ status: 400 });
    await vi.advanceTimersByTimeAsync(40_000);
    await refused;
    expect(answers).toEqual([]);
  });

  it.each([
    ['a change', {}],
    ['an upload', { body: new FormData() }],
  ])('ends after two minutes without a response: %s', async (_, kind) => {
    const { client } = testClient(() => new Response('', { status: 504 }));
    const end = client.send({ ...payment, ...kind }, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(135_000);
    const failure = await end;
    expect([isAnswerLost(failure), failure]).toMatchObject([true, { l10n: serviceUnavailable }]);
  });

  it('is not repeated once the broker may have forgotten its id', async () => {
    const { client, fetched } = testClient(() => new Response('', { status: 504 }));
    const end = client.send(payment, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(0);
    vi.setSystemTime(Date.now() + 24 * 3_600_000);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(isAnswerLost(await end)).toBe(true);
    expect(fetched).toHaveBeenCalledTimes(1);
  });

  it('waits for the network after the first attempt, and is not started without it', async () => {
    const { client, fetched, connectivity } = testClient(() => json({ id: 7 }));
    connectivity.isOnline$.next(false);
    await expect(client.send(payment, asIs)).rejects.toBeInstanceOf(NetworkUnavailableFailure);
    expect(fetched).not.toHaveBeenCalled();
    connectivity.isOnline$.next(true);
    fetched.mockImplementationOnce(async () => {
      connectivity.isOnline$.next(false);
      throw new TypeError('Failed to fetch');
    });
    const answer = client.send(payment, asIs);
    await vi.advanceTimersByTimeAsync(100_000);
    expect(fetched).toHaveBeenCalledTimes(1);
    connectivity.isOnline$.next(true);
    expect(await answer).toEqual({ id: 7 });
  });

  it('can be cancelled until it is sent', async () => {
    let give = (_: string): void => undefined;
    const userToken = vi.fn(() => new Promise<string>((resolve) => (give = resolve)));
    const { client, fetched } = testClient(() => json({ id: 7 }), { userToken });
    const early = new AbortController();
    const cancelled = expect(client.send({ ...payment, signal: early.signal }, asIs)).rejects.toBeInstanceOf(RequestCanceledException);
    await vi.advanceTimersByTimeAsync(0);
    early.abort();
    await cancelled;
    give('user-1');
    await vi.advanceTimersByTimeAsync(0);
    expect(fetched).not.toHaveBeenCalled();

    const late = new AbortController();
    userToken.mockResolvedValue('user-1');
    fetched.mockImplementationOnce(async () => {
      late.abort();
      return new Response('', { status: 504 });
    });
    const answer = client.send({ ...payment, signal: late.signal }, asIs);
    await vi.advanceTimersByTimeAsync(1000);
    expect(await answer).toEqual({ id: 7 });
  });

  it('can be cancelled while the token that the broker refused is renewed', async () => {
    const control = new AbortController();
    const { client, fetched } = testClient(() => json({}, { status: 401 }), { expire: () => control.abort() });
    await expect(client.send({ ...payment, signal: control.signal }, asIs)).rejects.toBeInstanceOf(RequestCanceledException);
    expect(fetched).toHaveBeenCalledTimes(1);
  });

  it.each([
    ['an upload', { body: new FormData() }],
    ['of little value', { giveUpAfter: 60_000 }],
  ])('can be cancelled at any time if it is %s', async (_, kind) => {
    const { client, fetched } = testClient(hang);
    const control = new AbortController();
    const call = client.send({ ...payment, ...kind, signal: control.signal }, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(1000);
    expect(fetched).toHaveBeenCalledTimes(1);
    control.abort();
    expect(await call).toBeInstanceOf(RequestCanceledException);
    await vi.advanceTimersByTimeAsync(400_000);
    expect(fetched).toHaveBeenCalledTimes(1);
  });

  it('is not sent any more when the caller has given up while its token was renewed', async () => {
    const { client, fetched } = testClient(() => json({}, { status: 401 }), { userToken: () => delay(20_000).then(() => 'new') });
    const call = client.send({ ...payment, giveUpAfter: 30_000 }, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(isAnswerLost(await call)).toBe(true);
    await vi.advanceTimersByTimeAsync(100_000);
    expect(fetched).toHaveBeenCalledTimes(1);
  });

  it('is taken back from a network that has not delivered it when the caller gives up', async () => {
    const { client, fetched } = testClient(hang);
    void client.send({ ...payment, giveUpAfter: 15_000 }, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(15_000);
    expect(fetched.mock.calls.map(([, { signal }]) => signal?.aborted)).toEqual([true, true]);
  });

  it('stops at sign-out', async () => {
    const { client, fetched } = testClient(() => new Response('', { status: 504 }));
    const end = client.send(payment, asIs).catch(asIs);
    await vi.advanceTimersByTimeAsync(0);
    client.forgetUser();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await end).toBeInstanceOf(RequestCanceledException);
    expect(fetched).toHaveBeenCalledTimes(1);
  });
});

describe('tokens', () => {
  it('are refreshed once after a 401, and the rejected one is not used again', async () => {
    let token = 'old';
    const expire = vi.fn((refused: string) => {
      if (refused === token) token = 'new';
    });
    const { client, fetched } = testClient(
      (_, { headers }) => json({}, { status: headers.get('Authorization') === 'Bearer new' ? 200 : 401 }),
      { userToken: async () => token, expire },
    );
    await client.send(deposit, asIs);
    expect(fetched.mock.calls.map(([, { headers }]) => headers.get('Authorization'))).toEqual(['Bearer old', 'Bearer new']);
    expect(expire.mock.calls).toEqual([['old']]);
  });

  it('that cannot be refreshed fail a payment as definitely not sent', async () => {
    const renew = vi.fn(async () => Promise.reject(new HttpsException({ status: 503 })));
    const { client } = testClient(() => json({}, { status: 401 }), { userToken: renew, expire: () => undefined });
    expect(isAnswerLost(await client.send(deposit, asIs).catch(asIs))).toBe(false);
    renew.mockResolvedValueOnce('old' as never);
    expect(isAnswerLost(await client.send(deposit, asIs).catch(asIs))).toBe(false);
  });

  it('lead to a failure when the new one is rejected too', async () => {
    const { client, fetched } = testClient(() => json({}, { status: 401 }));
    await expect(client.send(read, asIs)).rejects.toMatchObject({ status: 401 });
    expect(fetched).toHaveBeenCalledTimes(2);
  });

  it('of the next user are not used for calls of the previous one', async () => {
    let give = (_: string): void => undefined;
    const userToken = () => new Promise<string>((resolve) => (give = resolve));
    const { client, fetched } = testClient(() => json({}), { userToken });
    const late = client.send(deposit, asIs);
    await vi.advanceTimersByTimeAsync(0);
    client.forgetUser();
    give('next');
    await expect(late).rejects.toBeInstanceOf(RequestCanceledException);
    expect(fetched).not.toHaveBeenCalled();
  });

  it('that are missing end the call as one of a signed-out user', async () => {
    let give = (_: undefined): void => undefined;
    const { client } = testClient(() => json({}), { userToken: () => new Promise((resolve) => (give = resolve)) });
    const late = client.send(read, asIs);
    await vi.advanceTimersByTimeAsync(0);
    client.forgetUser();
    give(undefined);
    await expect(late).rejects.toMatchObject({ name: 'RequestCanceledException', isOver: true });
  });

  it('are refreshed ahead of the calls that wait for them', async () => {
    const order: string[] = [];
    const refresh: ApiRequest = { area: 'auth', path: 'token/refresh', method: 'POST', bearer: 'none', isBlocking: true };
    const { client } = testClient(
      async (url) => {
        order.push(url);
        await new Promise((resolve) => setTimeout(resolve, 100));
        return json({});
      },
      {
        userToken: async () => {
          await client.send(refresh, asIs);
          return 'fresh';
        },
      },
    );
    const blocking = client.send({ ...read, isBlocking: true }, asIs);
    const other = client.send({ area: 'news', path: 'posts', bearer: 'none' }, asIs);
    await vi.advanceTimersByTimeAsync(1_000);
    await Promise.all([blocking, other]);
    expect(order).toEqual(['/api/auth/v1/token/refresh', '/api/personal/v1/current-extended', '/api/news/v1/posts']);
  });
});

it('fails calls while offline, but tries them when the offline state may be stale', async () => {
  const { client, fetched, connectivity } = testClient(() => json({}));
  connectivity.isOnline$.next(false);
  await expect(client.send(read, asIs)).rejects.toBeInstanceOf(NetworkUnavailableFailure);
  expect(fetched).not.toHaveBeenCalled();
  connectivity.check.mockResolvedValue(true);
  await client.send(read, asIs);
  expect(fetched).toHaveBeenCalledTimes(1);
});

it('gives the next user no response in flight', async () => {
  let owner = 'first';
  let release = (): void => undefined;
  const { client } = testClient(async () => {
    const answer = json(owner);
    if (owner === 'first') await new Promise<void>((resolve) => (release = resolve));
    return answer;
  });
  const late = client.send(read, asIs);
  await vi.advanceTimersByTimeAsync(0);
  client.forgetUser();
  owner = 'second';
  expect(await client.send(read, asIs)).toBe('second');
  release();
  await expect(late).rejects.toBeInstanceOf(RequestCanceledException);
});

it('knows the values in the broker’s messages', async () => {
  const range = { message: 'Must be between 20 and 50.', messageLocalization: { key: 'validation_error_min_max_restriction' } };
  const errors = { currency: { ...range, code: 'min_max_restriction', parameters: { min: '20', max: '50' } } };
  const broken = { messageLocalization: { key: 'api_internal_server_error' }, traceId: 'trace-1' };
  const answers = [json({ ...range, errors }, { status: 400 }), json(broken, { status: 500 })];
  const { client } = testClient(() => answers.shift() ?? json({}));
  await expect(client.send(deposit, asIs)).rejects.toMatchObject({ l10n: { args: ['20', '50'] } });
  await expect(client.send(deposit, asIs)).rejects.toMatchObject({ l10n: { args: ['trace-1'] } });
});

it('shows an untranslated message of the broker only in the details, and logs only where to find it', async () => {
  const field = { message: 'At most 2381.63.', code: 'min_max_restriction', parameters: { max: '2381.63' } };
  // Tokens of a device contain its secret number.
  const token = `e30.${btoa(JSON.stringify({ exp: 1, sub: 'number-7', role: 'device' }))}.`;
  const answer = () => json({ message: 'At most 2381.63.', errors: { amount: field } }, { status: 400 });
  const { client, log, entries } = testClient(answer, { userToken: async () => token });
  const failure: unknown = await client.send(deposit, asIs).catch(asIs);
  expect(failure).toMatchObject({ l10n: unknownError, serverError: { message: { defaultValue: 'At most 2381.63.' } } });
  log.exception(String(failure), failure);
  expect(JSON.stringify(entries)).toMatch(/role.*min_max_restriction/);
  expect(JSON.stringify(entries)).not.toMatch(/2381.63|number-7/);
});

describe('an unexpected response', () => {
  const readAccount = (data: unknown) => {
    const source = required(data, 'map');
    return {
      id: required(source.id, 'string'),
      balance: requiredDecimal(source.balance),
      opened: optionalTime(source.opened),
      tags: optionalList(source.tags, String),
    };
  };

  it('is one failure and one log entry', async () => {
    const { client, entries } = testClient(() => new Response('<html><script>alert(1)</script>'));
    await expect(client.send(read, readAccount)).rejects.toBeInstanceOf(ResponseTransformException);
    expect(entries.filter(({ level }) => level === 'exception')).toHaveLength(1);
  });

  it('always ends as a record or a failure', async () => {
    const value = fc.oneof(
      fc.jsonValue(),
      fc.double(),
      fc.constantFrom('1e999999', '<img src=x onerror=alert(1)>', '-0', '٣'),
      fc.bigInt().map(String),
    );
    const body = fc.oneof(fc.jsonValue(), fc.record({ id: value, balance: value, opened: value, tags: value }, { requiredKeys: [] }));
    const errors = fc.record({ message: value, messageLocalization: value, errors: fc.oneof(value, fc.dictionary(fc.string(), value)) });
    await fc.assert(
      fc.asyncProperty(fc.oneof(body, errors), fc.constantFrom(200, 400, 451, 500), async (data, status) => {
        const { client } = testClient(() => json(data, { status }));
        const result = await client.send({ ...read, path: 'registration' }, readAccount).catch((error: unknown) => error);
        if (result instanceof HttpsException) {
          expect(result.l10n.defaultValue + result.l10n.l10NKey).not.toBe('');
          expect(String(result)).toContain(result.id);
        } else expect(result).toMatchObject({ id: expect.any(String), balance: expect.anything() });
      }),
      { numRuns: 500 },
    );
  });
});
