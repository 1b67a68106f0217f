import { afterAll, beforeEach, expect, it } from 'vitest';
import { testSandbox } from '../testSandbox';

const sandbox = await testSandbox();
const { call, pass, signIn } = sandbox;
const ping = () => call('GET', '/api/ping');
const add = (fault: Record<string, unknown>) => call('POST', '/sandbox/faults', fault);

beforeEach(async () => void (await call('DELETE', '/sandbox/faults')));
afterAll(sandbox.close);

it('returns the requested status the requested number of times', async () => {
  expect(await add({ kind: 'http-status', path: '/api/', status: 503, times: 2 })).toMatchObject({
    status: 201,
    json: { id: expect.any(String) },
  });
  expect([(await ping()).status, (await ping()).status, (await ping()).status]).toEqual([503, 503, 200]);
});

it('expires after its time or when removed', async () => {
  await add({ kind: 'http-status', path: 'ping', status: 500, seconds: 20 });
  pass(19);
  expect((await ping()).status).toBe(500);
  pass(1);
  expect((await ping()).status).toBe(200);
  const { json } = await add({ kind: 'http-status', path: '', status: 500 });
  expect((await call('GET', '/sandbox/faults')).json).toHaveLength(1);
  await call('DELETE', `/sandbox/faults/${json.id}`);
  expect((await ping()).status).toBe(200);
});

it('returns field errors and unreadable replies; the newest fault wins', async () => {
  await add({ kind: 'http-body', path: 'ping', body: '<html>' });
  expect(await ping()).toMatchObject({ status: 200, text: '<html>' });
  await add({ kind: 'http-status', method: 'GET', path: 'ping', status: 400, field: 'amount', code: 'invalid_amount' });
  expect((await ping()).json.errors.amount).toMatchObject({
    code: 'invalid_amount',
    messageLocalization: { key: 'validation_error_invalid_amount' },
  });
});

it('cuts connections, and delays responses', async () => {
  await add({ kind: 'http-cut', path: 'ping', times: 1 });
  await expect(ping()).rejects.toThrow();
  await add({ kind: 'http-hang', path: 'ping', times: 1 });
  const hanging = fetch(`${sandbox.url}/api/ping`, { signal: AbortSignal.timeout(100) });
  await expect(hanging).rejects.toThrow(/timeout/);
  await add({ kind: 'http-delay', path: 'ping', ms: 60, times: 1 });
  const start = performance.now();
  await ping();
  expect(performance.now() - start).toBeGreaterThan(50);
});

it('runs a call and drops its response', async () => {
  const token = await signIn();
  await add({ kind: 'http-lost-reply', method: 'POST', path: 'withdrawal', times: 1 });
  const order = { fromType: 1, fromAccountNumber: 500001, destinationType: 'bank', amount: '20' };
  await expect(call('POST', '/api/payments/v1/withdrawal', order, token)).rejects.toThrow();
  const { json } = await call('GET', '/api/payments/v1/transactions-history?tradingAccountNumber=500001&type=1', undefined, token);
  expect(json.result[0]).toMatchObject({ id: 'tx-101', usdAmount: '-20.00' });
});

it('responds like a gateway and runs the call later', async () => {
  const token = await signIn();
  const balance = async () => (await call('GET', '/sandbox/state')).json.accounts[0].balance;
  const before = Number(await balance());
  await add({ kind: 'http-gateway', method: 'POST', path: 'withdrawal', status: 504, ms: 50, times: 1 });
  const order = { fromType: 1, fromAccountNumber: 500001, destinationType: 'bank', amount: '20' };
  expect(await call('POST', '/api/payments/v1/withdrawal', order, token)).toMatchObject({ status: 504, json: undefined });
  await expect.poll(async () => Number(await balance())).toBe(before - 20);
});

it('affects only the given client', async () => {
  const [alex, lena] = [await signIn(), await signIn('lena@example.com')];
  await add({ kind: 'http-status', path: 'wallet', status: 500, clientId: '44444444-4444-4444-8444-444444444444' });
  const statusFor = async (token: string) => (await call('GET', '/api/personal/v1/wallet', undefined, token)).status;
  expect([await statusFor(alex), await statusFor(lena)]).toEqual([200, 500]);
});

it.each([
  {},
  { kind: 'http-odd', path: '' },
  { kind: 'http-delay', path: '' },
  { kind: 'http-hang', path: '', ms: 5 },
  { kind: 'http-status', path: '', status: 1000 },
])('rejects %j', async (fault) => expect(await add(fault)).toMatchObject({ status: 400, json: { message: expect.any(String) } }));
