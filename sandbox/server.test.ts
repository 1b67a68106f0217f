import { mkdirSync, mkdtempSync, readdirSync, writeFileSync } from 'node:fs';
import { get as httpGet, type IncomingHttpHeaders, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { testSandbox } from './testSandbox';

const folder = mkdtempSync(join(tmpdir(), 'sandbox-'));
const app = join(folder, 'app');
mkdirSync(join(app, 'assets'), { recursive: true });
writeFileSync(join(app, 'index.html'), '<title>QRV</title>');
writeFileSync(join(app, 'assets', 'main-Ab12_x9Z.js'), 'const a = 1;'.repeat(100));
writeFileSync(join(app, 'assets', 'tiers.json'), '[]');
writeFileSync(join(folder, 'secret.txt'), 'secret');

const sandbox = await testSandbox({ app, names: ['qrv.example'] });
const { call, device, signIn } = sandbox;
afterAll(sandbox.close);

describe('routes', () => {
  let tokens: { device: string; user: string };
  beforeAll(async () => {
    tokens = { device: await device(), user: await signIn() };
  });

  it.each([
    ['GET', '/api/personal/v1/current-extended', 401, 200],
    ['GET', '/api/personal/v1/documents/settings', 401, 200],
    ['GET', '/api/personal/v1/avatar/avatar-1', 401, 200],
    ['GET', '/api/reference-books/v1/countries', 200, 200],
    ['GET', '/api/geolocation/v1/geolocation/current', 200, 200],
    ['GET', '/api/settings/v1/application-configuration/1', 200, 200],
    ['GET', '/api/trading-accounts/v4/items', 401, 200],
    ['GET', '/api/trading-accounts/v3/items', 501, 501],
    ['GET', '/api/trading-accounts/v1/trading-account-types/available-options/live', 401, 200],
    ['GET', '/api/symbols/1/v1/categories/search?Country=826&UserGroup=live-ecn-usd&PlatformId=ecn', 401, 200],
    ['GET', '/api/symbols/3/v1/history?SymbolName=EURUSD&Period=1&Limit=1&Offset=0', 401, 501],
    ['GET', '/api/symbols/1/v1/history?SymbolName=NOPE&Period=1&Limit=1&Offset=0', 401, 404],
    ['GET', '/api/payments/v1/deposit/psps?tradingAccountNumber=500001&language=en', 401, 200],
    ['GET', '/api/payments/v1/transactions-history/tx-31', 401, 404],
    ['GET', '/api/news/v1/posts/7812', 200, 200],
    ['GET', '/static-content/news/constructor.svg', 404, 404],
    ['GET', '/api/data/v1/me/reports/interest_calculation', 401, 200],
    ['POST', '/api/payments/v1/deposit-stream/negotiate?negotiateVersion=1', 401, 200],
    ['PATCH', '/api/notifications/v1/notifications/n-46', 401, 404],
  ])('%s %s returns %i to a device and %i to a client', async (method, path, forDevice, forUser) => {
    const statuses = [
      (await call(method, path, undefined, tokens.device)).status,
      (await call(method, path, undefined, tokens.user)).status,
    ];
    expect(statuses).toEqual([forDevice, forUser]);
  });

  it('merges device and account settings', async () => {
    const account = '/api/trading-accounts/v1/trading-accounts?TradingAccount=500001&ApplicationId=1';
    for (const settings of [{ favorites: '{}', quote_subscribe_period: '250' }, { favorites: '' }]) {
      await call('POST', account, { applicationId: 1, tradingAccount: 500001, settings }, tokens.user);
    }
    expect((await call('GET', account, undefined, tokens.user)).json).toEqual({
      applicationId: 1,
      tradingAccount: 500001,
      settings: { favorites: '', quote_subscribe_period: '250' },
    });
    // A device cannot send the client elsewhere.
    for (const settings of [
      { theme: '1', language: 'en' },
      { theme: '0', api: '[]' },
    ]) {
      await call('POST', '/api/settings/v1/settings', { serialNumber: '__proto__', settings, applicationId: 1 }, tokens.device);
    }
    const read = (serial: string) => call('GET', `/api/settings/v1/settings/${serial}/1`, undefined, tokens.device);
    expect([(await read('__proto__')).json, (await read('dev-9')).json]).toEqual([{ theme: '0', language: 'en' }, {}]);
  });

  it.each(['{"login":', '[]', '"text"', 'null', '{"__proto__":{"a":1}}', '{"login":5,"password":{}}'])(
    'returns 400 for the body %s',
    async (body) => {
      const { status, json } = await call('POST', '/api/auth/v1/signin/mobile-user', body);
      expect([status, json.status, typeof json.traceId]).toEqual([400, 400, 'string']);
    },
  );

  it.each<[string, object | string]>([
    ['/sandbox/price/USDJPY', { bid: '0.0001' }],
    ['/sandbox/price/EURUSD', { percent: 999999999999999 }],
    ['/sandbox/market/EURUSD', { open: false, minutes: 1e15 }],
    ['/sandbox/accounts/1001', { balance: '10.001' }],
    ['/sandbox/faults', { kind: 'http-status', path: '', status: 100 }],
    ['/outside/analytics/events', `{"events":[{"a":${'['.repeat(9e4)}${']'.repeat(9e4)}}]}`],
  ])('rejects values out of range at %s', async (path, body) => {
    const text = typeof body === 'string' ? body : JSON.stringify(body);
    expect((await call('POST', path, text)).status).toBe(400);
  });

  it('identifies a client by a ticket on one page alone', async () => {
    const page = 'personal-info/payment-verification';
    const { json } = await call(
      'GET',
      `/api/navigation/v1/targets/link/customer-portal-qrv?__replace_path=${page}`,
      undefined,
      tokens.user,
    );
    const { search } = new URL(json.url);
    expect((await call('GET', `/portal/${page}${search}`)).text).toContain('alex@example.com');
    const other = await call(
      'GET',
      '/api/navigation/v1/targets/link/customer-portal-qrv?__replace_path=personal-info',
      undefined,
      tokens.user,
    );
    expect((await call('GET', `/portal/${page}${new URL(other.json.url).search}`)).text).toContain('This link has expired');
  });

  it('makes links with the address that a proxy has forwarded', async () => {
    const forwarded = { 'x-forwarded-host': 'workspace.example', 'x-forwarded-proto': 'https' };
    const { json } = await call('GET', '/api/navigation/v1/targets/link', undefined, tokens.device, forwarded);
    expect(json.url).toBe('https://workspace.example/portal/trading/');
  });

  it('escapes texts of clients', async () => {
    await call('POST', '/outside/errors', { errorId: '1', time: 'now', message: '<img src=x onerror=alert(1)>' });
    const chat = await call('GET', '/outside/chat/customer/action/open_chat?name=%3Cscript%3Ealert(1)%3C/script%3E');
    expect((await call('GET', '/sandbox/')).text + chat.text).not.toMatch(/<img src=x|<script>alert/);
  });

  it('hides secrets in the request log', async () => {
    await call('GET', '/portal/personal-info?ticket=k-secret');
    const { text } = await call('GET', '/sandbox/requests');
    expect(text).toContain('signin/mobile-user');
    expect(text).not.toMatch(/Secret123|k-secret|eyJ/);
  });
});

describe('requests of other sites', () => {
  const json = { 'content-type': 'application/json' };
  const ask = (method: string, path: string, headers: Record<string, string>) =>
    new Promise<number | undefined>((resolve, reject) => {
      request({ host: '127.0.0.1', port: sandbox.port, method, path, headers }, (response) => {
        response.resume();
        resolve(response.statusCode);
      })
        .on('error', reject)
        .end(method === 'POST' ? '{}' : undefined);
    });

  it.each<[string, string, Record<string, string>, number]>([
    ['GET', '/sandbox/state', { host: 'evil.example' }, 421],
    ['GET', '/sandbox/state', { host: 'localhost.evil.example' }, 421],
    ['GET', '/', { host: '127.0.0.1.evil.example:80' }, 421],
    ['GET', '/sandbox/state', { host: 'evil.example', 'x-forwarded-host': 'localhost:5173' }, 421],
    ['GET', '/sandbox/state', { host: 'localhost:5173' }, 200],
    ['GET', '/sandbox/state', { host: '[::1]:5173' }, 200],
    ['GET', '/sandbox/state', { host: 'qrv.example' }, 200],
    ['POST', '/sandbox/hub/drop', { ...json, host: 'localhost:5173', origin: 'http://localhost:5173' }, 200],
    ['POST', '/sandbox/hub/drop', { ...json, host: 'localhost:5173', origin: 'http://localhost:8000' }, 403],
    ['POST', '/sandbox/hub/drop', { ...json, origin: 'null' }, 403],
    ['POST', '/%73andbox/hub/drop', { 'content-type': 'text/plain' }, 415],
    ['POST', '/sandbox/hub/drop', { 'content-type': 'application/x-www-form-urlencoded' }, 415],
    ['POST', '/outside/push/messages', { ...json, origin: 'https://evil.example' }, 403],
    ['POST', '/pay/tx-1', { 'content-type': 'application/x-www-form-urlencoded', origin: 'null' }, 404],
  ])('%s %s with %j returns %i', async (method, path, headers, status) => {
    expect(await ask(method, path, headers)).toBe(status);
  });
});

it('cannot frame the app or the console, while the app can frame its pages', async () => {
  const headers = async (path: string) => (await call('GET', path)).headers;
  const ancestors = async (path: string) => /frame-ancestors ([^;]+)/.exec((await headers(path)).get('content-security-policy') ?? '')?.[1];
  expect(await Promise.all(['/', '/sandbox/', '/pay/tx-1', '/site/lead'].map(ancestors))).toEqual(["'none'", "'none'", "'self'", "'self'"]);
  expect((await headers('/1001/markets')).get('referrer-policy')).toBe('strict-origin');
  expect((await headers('/portal/personal-info')).get('referrer-policy')).toBe('no-referrer');
});

describe('app files', () => {
  const get = (path: string, headers: Record<string, string> = {}) => fetch(sandbox.url + path, { headers });
  /** `fetch` would decompress the body and normalise the path. */
  const raw = (path: string) =>
    new Promise<{ status: number | undefined; headers: IncomingHttpHeaders; body: Buffer }>((resolve, reject) => {
      httpGet({ host: '127.0.0.1', port: sandbox.port, path, headers: { 'accept-encoding': 'gzip, br' } }, async (response) => {
        const parts: Buffer[] = [];
        for await (const part of response) parts.push(part);
        resolve({ status: response.statusCode, headers: response.headers, body: Buffer.concat(parts) });
      }).on('error', reject);
    });

  it('serves the uncached page for all paths of the app', async () => {
    for (const path of ['/', '/trading-accounts/1001/history-activities']) {
      const answer = await get(path);
      expect([await answer.text(), answer.headers.get('cache-control')]).toEqual(['<title>QRV</title>', 'no-cache']);
      expect((await get(path, { 'if-none-match': answer.headers.get('etag') ?? '' })).status).toBe(304);
    }
    expect((await get('/assets/missing.js')).status).toBe(404);
  });

  it('simulates a fingerprint sensor if enabled', async () => {
    const sensor = async () => (await get('/sandbox/touch-sensor.js')).text();
    expect(await sensor()).toBe('');
    await call('POST', '/sandbox/settings', { touchSensor: true });
    expect(await sensor()).toContain('PublicKeyCredential');
  });

  it('compresses files, and caches those with a content hash forever', async () => {
    const { headers, body } = await raw('/assets/main-Ab12_x9Z.js');
    expect(headers).toMatchObject({ 'content-encoding': 'br', 'cache-control': 'public, max-age=31536000, immutable' });
    expect(brotliDecompressSync(body).toString()).toBe('const a = 1;'.repeat(100));
    expect((await get('/assets/tiers.json')).headers.get('cache-control')).toBe('no-cache');
  });

  it('serves nothing outside of its folder', async () => {
    for (const path of ['/../secret.txt', '/..%2fsecret.txt', '/assets/%2e%2e/%2e%2e/secret.txt'])
      expect((await raw(path)).status).toBe(404);
  });
});

it('keeps the state across a restart, and renames an unreadable file', async () => {
  const state = join(folder, 'state.json');
  const first = await testSandbox({ state });
  const pushKey = (await first.call('GET', '/outside/push/key')).text;
  const user = await first.signIn();
  await first.call(
    'POST',
    '/api/payments/v1/withdrawal',
    { fromType: 1, fromAccountNumber: 500001, destinationType: 'bank', amount: '100' },
    user,
  );
  await first.close();
  const second = await testSandbox({ state });
  const accounts = await second.call('GET', '/api/trading-accounts/v4/items', undefined, user);
  expect(accounts.json[0].balance).toBe('2400.00');
  // Another one would end all subscriptions.
  expect((await second.call('GET', '/outside/push/key')).text).toBe(pushKey);
  second.pass(30);
  expect((await second.call('GET', '/api/payments/v1/transactions-history/tx-101', undefined, await second.signIn())).json.status).toBe(2);
  await second.close();
  writeFileSync(state, '{"clients":');
  const complain = vi.spyOn(console, 'error').mockImplementation(() => {});
  const third = await testSandbox({ state });
  expect(complain).toHaveBeenCalledOnce();
  expect((await third.call('GET', '/api/trading-accounts/v4/items', undefined, await third.signIn())).json[0].balance).toBe('2500.00');
  await third.close();
  expect(readdirSync(folder)).toContain('state.json.unreadable');
  await expect(testSandbox({ state: join(folder, 'nowhere', 'state.json') })).rejects.toThrow('ENOENT');
});

it('returns notifications page by page, newest first', async () => {
  const user = await signIn();
  const ids = async (query: string) =>
    (await call('GET', `/api/notifications/v1/notifications/?${query}`, undefined, user)).json.result.map(({ id }: { id: string }) => id);
  expect([await ids('pageSize=2&pageNumber=1'), await ids('pageSize=20&pageNumber=3')]).toEqual([
    ['n-1', 'n-2'],
    ['n-41', 'n-42', 'n-43', 'n-44', 'n-45'],
  ]);
});

it('dates of news and interest figures do not change over time', async () => {
  const own = await testSandbox();
  const dates = async () => {
    const token = await own.signIn();
    const news = await own.call('GET', '/api/news/v1/posts?TypeId=1&Page=1&PageSize=1&Language=en', undefined, token);
    const interest = await own.call('GET', '/api/data/v1/me/reports/interest_calculation', undefined, token);
    return [news.json[0].createTime, interest.json.cycle_start_date];
  };
  expect(await dates()).toEqual(['2026-03-02T07:00:00Z', '2026-02-15T00:00:00Z']);
  own.pass(86_400);
  expect(await dates()).toEqual(['2026-03-02T07:00:00Z', '2026-02-15T00:00:00Z']);
  await own.close();
});

it('sends pushes to the devices linked to the client', async () => {
  const user = await signIn('lena@example.com');
  const { token } = (await call('POST', '/outside/push/tokens', { transport: 'Pushy', serialNumber: 'dev-7' })).json;
  expect((await call('POST', '/outside/push/tokens', { transport: 'Pushy', serialNumber: 'dev-7' })).json).toEqual({ token });
  await call('POST', '/api/settings/v1/devices', { serialNumber: 'dev-7', properties: { push_token: token }, applicationId: 1 }, user);
  await call('POST', '/api/settings/v1/users/device', { serialNumber: 'dev-7', ApplicationId: 1 }, user);
  const stream = (await fetch(`${sandbox.url}/outside/push/messages?token=${token}`)).body
    ?.pipeThrough(new TextDecoderStream())
    .getReader();
  await stream?.read();
  await call('POST', '/sandbox/clients/44444444-4444-4444-8444-444444444444', { statusNumber: 3 });
  const { value = '' } = (await stream?.read()) ?? {};
  expect(value).toMatch(/^event: message\ndata: \{.*\}\n\n$/);
  const message = JSON.parse(value.split('data: ')[1] ?? '');
  expect(message).toMatchObject({ title: 'Verification', link: '/profile-details', landing: false });
  const { json } = await call('GET', '/api/notifications/v1/notifications/?pageSize=1&pageNumber=1', undefined, user);
  expect(json.result[0]).toMatchObject({ id: message.uniqueMessageId, content: message.body });

  // The session ends on another device: whoever has copied its token must not read on.
  await call('DELETE', '/api/settings/v1/users/device?SerialNumber=dev-8&ApplicationId=1', undefined, user);
  await call('POST', '/sandbox/clients/44444444-4444-4444-8444-444444444444', { statusNumber: 2 });
  await call('POST', '/outside/push/messages', { token, message: { title: 'For everybody' } });
  expect((await stream?.read())?.value).toContain('{"title":"For everybody"}');
  await stream?.cancel();
});

it('reaches closed apps through the push service of their browser, as long as that knows them', async () => {
  const statuses = [201, 503, 410];
  const sendWebPush = vi.fn(async (..._: unknown[]) => {
    const statusCode = statuses.shift() ?? 201;
    if (statusCode > 299) throw Object.assign(new Error(), { statusCode });
    return { statusCode, body: '', headers: {} };
  });
  const own = await testSandbox({ sendWebPush });
  const register = (rest: object) => own.call('POST', '/outside/push/tokens', { transport: 'Pushy', serialNumber: 'dev-1', ...rest });
  const subscription = { endpoint: 'https://push.example/1', keys: { p256dh: 'a', auth: 'b' } };
  expect((await register({ subscription: { ...subscription, endpoint: 'http://127.0.0.1/' } })).status).toBe(400);
  const { token } = (await register({ subscription })).json;
  const send = (title: string) => own.call('POST', '/outside/push/messages', { token, message: { title } });
  const enable = (enabled: boolean) => own.call('PUT', `/outside/push/tokens/${token}`, { enabled });
  await send('one');
  await enable(false);
  await send('to nobody');
  await enable(true);
  await register({});
  await send('two');
  await send('three');
  await send('gone');
  await register({ subscription });
  await send('back');
  await register({ subscription: null });
  await send('removed');
  expect(sendWebPush.mock.calls.map(([, message]) => message)).toEqual(
    ['one', 'two', 'three', 'back'].map((title) => JSON.stringify({ title })),
  );
  await own.close();
});

it('sends nothing to closed apps unless told to, and lists it in the console', async () => {
  const subscription = { endpoint: 'https://push.example/2', keys: { p256dh: 'a', auth: 'b' } };
  const { token } = (await call('POST', '/outside/push/tokens', { transport: 'Pushy', serialNumber: 'dev-2', subscription })).json;
  await call('POST', '/outside/push/messages', { token, message: { title: 'Not sent at all' } });
  const [, list] = (await call('GET', '/sandbox/')).text.split('id="push-list"');
  expect(list).toMatch(/not sent.*Not sent at all.*https:\/\/push\.example\/2/s);
});
