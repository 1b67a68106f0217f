import { afterAll, beforeEach, describe, expect, it } from 'vitest';
import { testSandbox } from '../testSandbox';

const sandbox = await testSandbox();
const { call, device, pass, signIn } = sandbox;

let token: string;
beforeEach(async () => {
  await call('POST', '/sandbox/reset', {});
  token = await device();
});
afterAll(sandbox.close);

const contact = { languageCode: 'en', phone: '7700900999', phoneCode: '44', email: 'mia@example.com', countryId: 826 };
const lead = async (): Promise<string> => (await call('POST', '/api/leads/v1/items', contact, token)).json.leadId;
const register = (version: string, body: object) =>
  call(
    'POST',
    `/api/personal/${version}/registration`,
    { ...contact, firstName: 'Mia', lastName: 'Stone', password: 'Secret123', verificationCode: '123456', ...body },
    token,
  );

describe('sign-up', () => {
  it('creates a client who can sign in after a second and open one account of each kind', async () => {
    const leadId = await lead();
    expect((await call('HEAD', '/api/personal/v1/registration?phone=7700900999&phoneCode=44', undefined, token)).status).toBe(404);
    expect((await call('POST', `/api/leads/v1/items/${leadId}/verify`, { code: '111111' }, token)).json.errors.code.code).toBe(
      'wrong_verification_code',
    );
    expect((await call('POST', `/api/leads/v1/items/${leadId}/verify`, { code: '123456' }, token)).status).toBe(200);
    const { accountId } = (await register('v3', { leadId })).json;
    expect((await call('HEAD', '/api/personal/v1/registration?email=mia%40example.com', undefined, token)).status).toBe(200);
    expect(await signIn('447700900999')).toBeUndefined();
    pass(1);
    const user = await signIn('447700900999');
    expect((await call('GET', '/api/personal/v1/current-extended', undefined, user)).json).toMatchObject({
      id: accountId,
      isSigned: false,
      statusNumber: 0,
      inspectionType: 1,
      hasLiveAccount: false,
      maskedPhone: '+44 7*** ***999',
    });
    const open = (kind: string, body: object) =>
      call('POST', `/api/trading-accounts/v1/items/${kind}`, { tradingAccountType: 0, ...body }, user);
    expect((await open('demo', { leverage: 100, balance: 10000 })).json).toMatchObject({
      serverType: 0,
      balance: '10000.00',
      leverage: 100,
    });
    expect((await open('live', { leverage: 200 })).json).toMatchObject({ serverType: 1, balance: '0.00', tradingAccountNumber: '500101' });
    expect((await open('live', { leverage: 200 })).json.errors).toHaveProperty('trading_account_creation_time_interval_limit');
  });

  it('voids a code after five wrong attempts, repeated requests aside', async () => {
    const verify = async (leadId: string, code: string, headers = {}) =>
      (await call('POST', `/api/leads/v1/items/${leadId}/verify`, { code }, token, headers)).status;
    const leadId = await lead();
    for (let i = 0; i < 5; i++) expect(await verify(leadId, `00000${i}`)).toBe(400);
    expect(await verify(leadId, '123456')).toBe(400);
    const next = await lead();
    for (let i = 0; i < 5; i++) expect(await verify(next, '000000', { 'request-id': 'verify-1' })).toBe(400);
    expect(await verify(next, '123456')).toBe(200);
  });

  it.each([
    ['v3', { phone: '7700900123' }, 'phone', 'phone_already_exists'],
    ['v3', { email: 'Alex@example.com' }, 'email', 'email_already_exists'],
    ['v3', { verificationCode: '000000' }, 'verificationCode', 'wrong_verification_code'],
    ['v3', { leadId: 'lead-99' }, 'leadId', 'lead_not_found'],
    ['v3', { phone: '7700900998' }, 'leadId', 'lead_not_found'],
    ['v3', { email: 'ann@example.com' }, 'leadId', 'lead_not_found'],
    ['v3', { countryId: 408 }, 'countryId', 'country_id_prohibited'],
    ['v3', { password: 'secret' }, 'password', 'invalid_value'],
    ['v1', {}, 'leadId', 'lead_not_found'],
  ])('%s rejects %j', async (version, body, field, code) => {
    const { status, json } = await register(version, { leadId: await lead(), ...body });
    expect([status, json.errors[field]?.code]).toEqual([400, code]);
  });
});

describe('verification', () => {
  const upload = async (user: string, category: number, type: number, files: readonly [name: string, bytes: number][]) => {
    const form = new FormData();
    form.set('DocumentCategoryId', String(category));
    form.set('DocumentTypeId', String(type));
    for (const [name, bytes] of files)
      form.append('Files', new File([new Uint8Array(bytes).fill(7)], name, { type: 'application/octet-stream' }));
    return call('POST', '/api/personal/v1/documents', form, user);
  };
  const status = async (user: string) => (await call('GET', '/api/personal/v1/current-extended', undefined, user)).json;

  it('completes with the last required document, and accepts rejected ones again', async () => {
    const omar = await signIn('omar@example.com');
    const passport = await upload(omar, 1, 11, [
      ['a.jpg', 3],
      ['reject.jpg', 4],
    ]);
    expect(passport.json).toMatchObject({ categoryId: 1, typeId: 11, files: [{ name: 'a.jpg' }, { name: 'reject.jpg' }] });
    const picture = await call('GET', `/api/personal/v1/document-files/${passport.json.files[1].id}`, undefined, omar);
    expect([picture.text.length, picture.headers.get('content-type'), picture.headers.get('cache-control')]).toEqual([
      4,
      'image/jpeg',
      'no-store',
    ]);
    expect((await call('GET', `/api/personal/v1/document-files/${passport.json.files[1].id}`, undefined, await signIn())).status).toBe(404);
    expect((await status(omar)).statusNumber).toBe(0);
    await upload(omar, 3, 12, [['bill.jpg', 3]]);
    expect((await status(omar)).statusNumber).toBe(1);
    pass(20);
    expect((await status(omar)).statusNumber).toBe(3);
    await upload(omar, 1, 10, [['card.jpg', 3]]);
    pass(20);
    expect((await status(omar)).statusNumber).toBe(2);
  });

  it('accepts expired ones again, and replaces all of them', async () => {
    const alex = await signIn();
    const types = async () =>
      (await call('GET', '/api/personal/v1/documents', undefined, alex)).json.map(({ typeId }: { typeId: number }) => typeId);
    const expire = (expired: string) => call('POST', '/sandbox/clients/11111111-1111-4111-8111-111111111111', { expired });
    await expire('identity');
    await expire('card');
    expect([await types(), await status(alex)]).toMatchObject([[11, 1, 14], { statusNumber: 0, bankCardStatus: 2 }]);
    await upload(alex, 1, 11, [['new.jpg', 3]]);
    expect([await types(), await status(alex)]).toMatchObject([[14, 11], { statusNumber: 0 }]);
    await upload(alex, 3, 1, [['new.jpg', 3]]);
    await upload(alex, 2, 14, [['new.jpg', 3]]);
    expect([await types(), await status(alex)]).toMatchObject([[11, 1, 14], { statusNumber: 1, bankCardStatus: 1 }]);
    pass(20);
    expect((await call('GET', '/api/payments/v1/withdrawal/destination-types', undefined, alex)).json).toHaveLength(1);
  });

  it('allows withdrawals to the bank of an approved card', async () => {
    const nina = await signIn('nina@example.com');
    const ways = async () => (await call('GET', '/api/payments/v1/withdrawal/destination-types', undefined, nina)).json.length;
    await upload(nina, 2, 14, [['front.jpg', 3]]);
    expect(await ways()).toBe(0);
    pass(20);
    expect(await ways()).toBe(1);
  });

  it.each([
    [7, 11, [['a.jpg', 1]], 'DocumentCategoryId', 'incorrect_document_category'],
    [3, 11, [['a.jpg', 1]], 'DocumentTypeId', 'incorrect_document_type'],
    [
      3,
      12,
      [
        ['a.jpg', 1],
        ['b.jpg', 1],
      ],
      'Files',
      'file_max_count_restriction',
    ],
    [3, 12, [['a.jpg', 10 * 1024 * 1024 + 1]], 'Files', 'file_max_size_restriction'],
    [3, 12, [['a.jpg', 26 * 1024 * 1024]], 'Files', 'file_max_size_restriction'],
  ] as const)('rejects category %i, type %i, %j', async (category, type, files, field, code) => {
    const { json } = await upload(
      await signIn(),
      category,
      type,
      files.map(([name, bytes]) => [name, bytes]),
    );
    expect(json.errors[field]?.code).toBe(code);
  });

  it('uses the result of the identity check', async () => {
    const nina = await signIn('nina@example.com');
    const signed = (await call('POST', '/api/personal/v1/inspections', undefined, nina)).json;
    const { accessToken } = (await call('POST', '/api/sumsub/v1/inspections/accounts', signed, nina)).json;
    await call('POST', `/websdk/checks/${accessToken}`, { passed: true });
    expect((await status(nina)).statusNumber).toBe(1);
    pass(20);
    expect((await status(nina)).statusNumber).toBe(2);
    expect((await call('POST', '/api/personal/v1/inspections', undefined, await signIn())).json.errors).toHaveProperty(
      'requested_verification_not_supported_error_code',
    );
  });
});
