import { afterAll, beforeEach, describe, expect, it } from 'vitest';
import { testSandbox } from '../testSandbox';

const sandbox = await testSandbox({ settings: { speed: 20 } });
const { call, pass, signIn } = sandbox;
const back = 'http://localhost:5173/portal/?from=app';

let token: string;
beforeEach(async () => {
  await call('POST', '/sandbox/reset', {});
  token = await signIn();
});
afterAll(sandbox.close);

const balance = async (number: string): Promise<string> =>
  (await call('GET', '/sandbox/state')).json.accounts.find((account: { number: string }) => account.number === number).balance;
const movement = async (id: string) => (await call('GET', `/api/payments/v1/transactions-history/${id}`, undefined, token)).json;
const deposit = (body: object = {}) =>
  call(
    'POST',
    '/api/payments/v2/deposit',
    {
      pspId: 7,
      tradingAccountNumber: 500001,
      paymentAmount: 100,
      paymentCurrency: 'USD',
      accountAmount: 100,
      accountCurrency: 'USD',
      pspFields: {},
      successUrl: back,
      faultUrl: back,
      appId: 2,
      language: 'en',
      ...body,
    },
    token,
  );
const pay = async (url: string, outcome: string) => {
  const cookie = (await fetch(url)).headers.get('set-cookie')?.split(';')[0] ?? '';
  return fetch(url, { method: 'POST', headers: { cookie }, body: new URLSearchParams({ outcome }), redirect: 'manual' });
};

describe('a withdrawal', () => {
  const withdraw = (body: object = {}) =>
    call(
      'POST',
      '/api/payments/v1/withdrawal',
      { fromType: 1, fromAccountNumber: 500001, destinationType: 'bank', amount: '125.5', ...body },
      token,
    );

  it('debits the money at once and passes through all statuses', async () => {
    const { transactionId } = (await withdraw()).json;
    expect(transactionId).toBe('tx-101');
    expect(await balance('500001')).toBe('2374.50');
    const statuses = [];
    for (let i = 0; i < 4; i++, pass(0.5)) statuses.push((await movement(transactionId)).status);
    expect(statuses).toEqual([7, 8, 9, 2]);
    expect((await movement(transactionId)).processLog.map((step: { toStatus: number }) => step.toStatus)).toEqual([7, 8, 9, 2]);
    const { json } = await call('GET', '/api/notifications/v1/notifications/?pageSize=1&pageNumber=1', undefined, token);
    expect(json.result[0]).toMatchObject({ source: 'Withdrawal', read: false });
  });

  it('runs once for each request id of the client, for a day and whatever the response was', async () => {
    const send = async (id: string, amount = '100') => {
      const response = await fetch(`${sandbox.url}/api/payments/v1/withdrawal`, {
        method: 'POST',
        headers: { 'content-type': 'application/json', authorization: `Bearer ${token}`, 'request-id': id },
        body: JSON.stringify({ fromType: 1, fromAccountNumber: 500001, destinationType: 'bank', amount }),
      });
      return (await response.json()).transactionId ?? response.status;
    };
    expect(await Promise.all([send('a'), send('a')])).toEqual(['tx-101', 'tx-101']);
    expect([await send('a'), await send('b')]).toEqual(['tx-101', 'tx-102']);
    expect([await send('c', '5'), await send('c')]).toEqual([400, 400]);
    expect(await balance('500001')).toBe('2300.00');
    pass(86_401);
    token = await signIn();
    expect([await send('a'), await send('c')]).toEqual(['tx-103', 'tx-104']);
  });

  it.each([4, 5, 6])('refunds the money once with status %i', async (status) => {
    const { transactionId } = (await withdraw()).json;
    for (let i = 0; i < 2; i++) await call('POST', `/sandbox/movements/${transactionId}`, { status });
    pass(60);
    expect((await movement(transactionId)).status).toBe(status);
    expect(await balance('500001')).toBe('2500.00');
  });

  it.each([
    [{ amount: '0' }, 'amount', 'invalid_amount'],
    [{ amount: '10.001' }, 'amount', 'invalid_amount'],
    [{ amount: '9.99' }, 'amount', 'min_max_restriction'],
    [{ amount: '2500.01' }, 'amount', 'min_max_restriction'],
    [{ amount: '1e3' }, 'amount', 'invalid_value'],
    [{ destinationType: 'card' }, 'destinationType', 'invalid_value'],
    [{ fromAccountNumber: 500004 }, 'fromAccountNumber', 'account_not_found'],
  ])('rejects %j', async (body, field, code) => {
    const { status, json } = await withdraw(body);
    expect([status, json.errors[field]?.code]).toEqual([400, code]);
    expect(await balance('500001')).toBe('2500.00');
  });

  it('pays the previewed amount of dollars for cents', async () => {
    const lena = await signIn('lena@example.com');
    const query = 'transactionType=1&fromCurrency=USD&toCurrency=USD&amount=15.0555';
    expect((await call('GET', `/api/payments/v1/currency-rate?${query}`, undefined, lena)).json.toAmount).toBe('15.05');
    const body = { fromType: 1, fromAccountNumber: 500007, destinationType: 'bank', amount: '1505.55' };
    const { transactionId } = (await call('POST', '/api/payments/v1/withdrawal', body, lena)).json;
    const { json } = await call('GET', `/api/payments/v1/transactions-history/${transactionId}`, undefined, lena);
    expect(json).toMatchObject({ amount: '15.05', currency: 'USD', usdAmount: '-1505.55' });
  });

  it('never pays out the same money twice', async () => {
    const answers = await Promise.all([withdraw({ amount: '2000' }), withdraw({ amount: '1999' })]);
    expect(answers.map(({ status }) => status).toSorted()).toEqual([200, 400]);
  });
});

describe('a deposit', () => {
  it.each([
    ['paid', 2, '2600.00'],
    ['pending', 1, '2500.00'],
    ['declined', 5, '2500.00'],
    ['cancelled', 6, '2500.00'],
  ])('%s on the payment page', async (outcome, status, expected) => {
    const { json } = await deposit();
    expect(json).toMatchObject({ kycStatus: 0, transactionId: 'tx-101' });
    const answer = await pay(json.url, outcome);
    expect([answer.status, answer.headers.get('location')]).toEqual([303, `${back}&transaction=tx-101`]);
    await pay(json.url, 'paid');
    expect((await movement('tx-101')).status).toBe(status);
    expect(await balance('500001')).toBe(expected);
    pass(1.5);
    expect(await balance('500001')).toBe(outcome === 'pending' ? '2600.00' : expected);
  });

  it('with a service of another site forbids frames and needs its cookie', async () => {
    const { url } = (await deposit()).json;
    expect(new URL(url).hostname).not.toBe(new URL(sandbox.url).hostname);
    expect((await fetch(url)).headers.get('x-frame-options')).toBe('DENY');
    const answer = await fetch(url, { method: 'POST', body: new URLSearchParams({ outcome: 'paid' }) });
    expect(await answer.text()).toContain('Your session has expired');
    expect((await movement('tx-101')).status).toBe(0);
  });

  it.each([
    [{ pspId: 3 }, { kycStatus: 1 }],
    [{ pspId: 4 }, { errors: { full_name_invalid: {} } }],
    [{ paymentAmount: 1 }, { errors: { paymentAmount: { code: 'invalid_amount' } } }],
    [{ pspId: 8, accountAmount: 51 }, { errors: { accountAmount: { parameters: { min: '5', max: '50' } } } }],
    [{ pspId: 1, pspFields: { firstName: 'Alex' } }, { errors: { bank: {} } }],
    [{ successUrl: 'javascript:alert(1)' }, { errors: { successUrl: {} } }],
  ])('%j returns %j', async (body, expected) => expect((await deposit(body)).json).toMatchObject(expected));

  it('waits for the liveness check; a failed one is reported in the next response', async () => {
    const check = async (passed: boolean) => {
      const { inspectionData } = (await deposit({ pspId: 2 })).json;
      const changed = { ...inspectionData, timestamp: '1' };
      expect((await call('POST', '/api/sumsub/v1/inspections/selfies', changed, token)).status).toBe(400);
      const { accessToken } = (await call('POST', '/api/sumsub/v1/inspections/selfies', inspectionData, token)).json;
      expect((await call('GET', `/websdk/checks/${accessToken}`)).json).toEqual({ kind: 'selfie' });
      await call('POST', `/websdk/checks/${accessToken}`, { passed });
      expect((await call('GET', `/websdk/checks/${accessToken}`)).status).toBe(404);
    };
    await check(false);
    expect((await deposit({ pspId: 2 })).json).toEqual({ kycStatus: 3 });
    await check(true);
    expect((await movement('tx-101')).status).toBe(0);
  });
});

describe('a transfer', () => {
  it('between currencies credits what was previewed, without decimals for yen', async () => {
    const jonas = await signIn('jonas@example.com');
    const preview = await call(
      'GET',
      '/api/payments/v1/currency-rate?transactionType=1&fromCurrency=EUR&toCurrency=JPY&amount=100.5',
      undefined,
      jonas,
    );
    const ends = { fromType: 1, fromAccountNumber: 500008, toType: 1, toAccountNumber: 500009 };
    const { transactionInId } = (await call('POST', '/api/payments/v1/transfer', { ...ends, amount: '100.5' }, jonas)).json;
    const { json } = await call('GET', `/api/payments/v1/transactions-history/${transactionInId}`, undefined, jonas);
    expect(json).toMatchObject({ accountCurrency: 'JPY', usdAmount: `${preview.json.toAmount}.00` });
    expect(await balance('500008')).toBe('2899.50');
    expect(Number(await balance('500009'))).toBe(250_000 + Number(preview.json.toAmount));
    const limits = await call('GET', '/api/payments/v2/validate-transaction?type=1&fromType=1&fromAccountNumber=500009', undefined, jonas);
    expect(limits.json).toMatchObject({ minAmount: '1000', currency: 'JPY' });
  });

  it('moves money of the e-wallet, and converts cents', async () => {
    await call('POST', '/api/payments/v1/transfer', { fromType: 2, toType: 1, toAccountNumber: 500001, amount: '20' }, token);
    expect((await call('GET', '/api/personal/v1/wallet', undefined, token)).json.balance).toBe('300.00');
    expect(await balance('500001')).toBe('2520.00');
    token = await signIn('lena@example.com');
    const body = { fromType: 1, fromAccountNumber: 500004, toType: 1, toAccountNumber: 500007, amount: '12.5' };
    const { json } = await call('POST', '/api/payments/v1/transfer', body, token);
    expect(json).toEqual({ transactionOutId: 'tx-102', transactionInId: 'tx-103' });
    expect([await balance('500004'), await balance('500007')]).toEqual(['787.50', '6250.00']);
  });

  it.each([
    [
      'alex@example.com',
      'fromType=1&fromAccountNumber=500001',
      { allowed: true, reason: null, minAmount: '10', maxAmount: '2500.00', currency: 'USD' },
    ],
    ['omar@example.com', 'fromType=1&fromAccountNumber=500003', { allowed: false, reason: 'account_not_verified' }],
    ['lena@example.com', 'fromType=1&fromAccountNumber=500005', { allowed: false, reason: 'restricted' }],
  ])('limits of %s, %s', async (login, query, expected) => {
    const { json } = await call('GET', `/api/payments/v2/validate-transaction?type=1&${query}`, undefined, await signIn(login));
    expect(json).toMatchObject(expected);
  });
});

it('returns the history of an account page by page, newest first', async () => {
  const page = async (query: string) =>
    (await call('GET', `/api/payments/v1/transactions-history?tradingAccountNumber=500001&${query}`, undefined, token)).json;
  const third = await page('pageNum=3&pageSize=10');
  expect(third.page).toEqual({ pageNumber: 3, pageSize: 10, total: 24 });
  expect(third.result.map(({ id }: { id: string }) => id)).toEqual(['tx-21', 'tx-22', 'tx-23', 'tx-24']);
  expect((await page('since=2026-02-24T00:00:00Z&till=2026-03-01T00:00:00Z&type=1&pageNum=1&pageSize=10')).result).toMatchObject([
    { id: 'tx-1', usdAmount: '-100.00' },
  ]);
});
