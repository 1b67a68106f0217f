import { beforeEach, expect, it, vi } from 'vitest';
import type { Country } from '../../../platform/countries/country';
import { fakeStorage } from '../../../testing/fakeStorage';
import { silentLog } from '../../../testing/silentLog';
import { json, testClient } from '../../../testing/testClient';
import { WrongPasswordException } from '../../model/sessionFailures';
import { readContacts } from './readContacts';
import { Registration } from './registration';
import { registrationDraft } from './registrationDraft';
import { RegistrationRequests } from './registrationRequests';

const country = (id: number, shortCode: string, phoneCode: string): Country => ({
  id,
  name: shortCode,
  localName: shortCode,
  shortCode,
  longCode: '',
  phoneCode,
  blocked: false,
});
const britain = country(826, 'GB', '44');
const countries = { byIso: (code: string) => [britain, country(44, 'BS', '1-242')].find(({ shortCode }) => shortCode === code) };

const typed = {
  residenceIso: 'GB',
  countryIso: 'GB',
  phone: '07700 900999',
  email: ' MİA@Example.com',
  referralCode: '',
  firstName: 'Mia ',
  lastName: 'O’Neil',
  password: 'Secret123',
};

const refusal = (field: string, code: string) => json({ traceId: 't-1', status: 400, errors: { [field]: { code } } }, { status: 400 });

/** A broker without users, except for the given responses. */
function setUp(
  register: () => Response | Promise<Response> = () => json({ accountId: 'c-1' }),
  lead: () => Response | Promise<Response> = () => json({ leadId: 'lead-1' }),
  isKnown = () => false,
) {
  const { client, fetched } = testClient((url, { method }) => {
    if (method === 'HEAD') return new Response(null, { status: isKnown() ? 200 : 404 });
    if (url.includes('/registration')) return register();
    return url.endsWith('/items') ? lead() : json({});
  });
  const signIn = vi.fn(async () => undefined);
  const registration = new Registration({
    requests: new RegistrationRequests(client),
    session: { signIn },
    analytics: {
      logEvent: vi.fn(),
      attribution: async () => ({ c: 'spring', media_source: 'partner', other: '' }),
      origin: async () => ({ deviceType: 'android' }),
    },
    preferences: { write: async () => undefined },
    draft: registrationDraft,
    sourcePage: '/site/lead',
    log: silentLog,
  });
  const bodies = (path: string) =>
    fetched.mock.calls.flatMap(([url, { body }]) => (url.includes(path) && body ? [JSON.parse(String(body))] : []));
  const goToPassword = async (): Promise<void> => {
    registration.keep(typed);
    await registration.begin(await readContacts(registration.input, countries, 'en'));
    await registration.verify('123456');
    await registration.storeNames('pages');
  };
  return { registration, signIn, bodies, goToPassword };
}

beforeEach(() => void vi.stubGlobal('location', { origin: 'https://app.example' }));

it('registers the user and signs them in', async () => {
  const { registration, signIn, bodies, goToPassword } = setUp();
  await goToPassword();
  expect(bodies('leads/v1/items')).toEqual([
    {
      languageCode: 'en',
      phone: '7700900999',
      email: 'mia@example.com',
      phoneCode: '44',
      firstName: 'Mia',
      lastName: "O'Neil",
      countryId: 826,
      sex: 0,
      referralCode: '',
      sourceFormUrl:
        'https://app.example/site/lead?c=spring&media_source=partner&utm_campaign=spring&utm_source=partner&deviceType=android',
      deviceType: 'Android',
    },
    { code: '123456' },
    { languageCode: 'en', firstName: 'Mia', lastName: "O'Neil", countryId: 0 },
  ]);
  await registration.complete('pages');
  const person = {
    languageCode: 'en',
    phone: '7700900999',
    email: 'mia@example.com',
    phoneCode: '44',
    firstName: 'Mia',
    lastName: "O'Neil",
    password: 'Secret123',
    leadId: 'lead-1',
    countryId: 826,
    deviceType: 'Android',
  };
  expect(bodies('personal/v3/registration')).toEqual([
    { ...person, countryOfResidenceId: 826, countryOfCitizenshipId: 826, verificationCode: '123456' },
  ]);
  expect(signIn).toHaveBeenCalledExactlyOnceWith('447700900999', 'Secret123', { retries: 10 });
  expect([registration.lead, registration.input.password]).toEqual([undefined, '']);

  await goToPassword();
  await registration.complete('onePage');
  expect(bodies('personal/v1/registration')).toEqual([person]);
});

it('splits a number correctly where its country has several codes', async () => {
  const contacts = await readContacts({ ...typed, isAccepted: true, countryIso: 'BS', phone: '359 1234' }, countries, 'en');
  expect(contacts.phone).toMatchObject({ phoneCode: '1-242', nationalNumber: '3591234', fullNumber: '12423591234' });
});

it('creates one account for concurrent calls', async () => {
  let answer: (response: Response) => void = () => undefined;
  const { registration, signIn, bodies, goToPassword } = setUp(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  await goToPassword();
  const both = [registration.complete('pages'), registration.complete('pages')];
  await vi.waitFor(() => expect(bodies('v3/registration')).toHaveLength(1));
  registration.keep({ password: 'Other1234' });
  both.push(registration.complete('pages'));
  answer(json({ accountId: 'c-1' }));
  await Promise.all(both);
  expect([bodies('v3/registration').length, signIn.mock.calls]).toEqual([1, [['447700900999', 'Secret123', { retries: 10 }]]]);
});

it('cancels pending requests of an earlier step when the user restarts or continues', async () => {
  const answers: ((id: string) => void)[] = [];
  const { registration } = setUp(undefined, () => new Promise((resolve) => answers.push((leadId) => resolve(json({ leadId })))));
  const begin = async (phone: string) => registration.begin(await readContacts({ ...typed, isAccepted: true, phone }, countries, 'en'));
  const asked = (count: number) => vi.waitFor(() => expect(answers).toHaveLength(count));
  const old = begin('7700900999');
  await asked(1);
  const renewed = begin('7700900888');
  await asked(2);
  answers[1]?.('new');
  answers[0]?.('old');
  await Promise.all([old, renewed]);
  expect(registration.lead).toMatchObject({ id: 'new', contacts: { phone: { nationalNumber: '7700900888' } } });

  const resent = registration.resendCode();
  await asked(3);
  await registration.verify('123456');
  answers[2]?.('resent');
  await resent;
  expect(registration.lead).toMatchObject({ id: 'new', code: '123456' });
});

it('sends no new code after going back, unless the broker has invalidated it', async () => {
  vi.useFakeTimers();
  const { registration, bodies, goToPassword } = setUp(() => refusal('leadId', 'lead_not_found'));
  const begin = async () => registration.begin(await readContacts(registration.input, countries, 'en'));
  const codes = () => bodies('leads/v1/items').filter(({ phone }) => phone).length;
  registration.keep(typed);
  await begin();
  await begin();
  expect(codes()).toBe(1);
  vi.advanceTimersByTime(60_000);
  await goToPassword();
  expect(codes()).toBe(2);
  vi.advanceTimersByTime(60_000);
  await begin();
  expect([codes(), registration.lead?.code]).toEqual([2, '123456']);
  await expect(registration.complete('pages')).rejects.toThrow();
  await begin();
  expect([codes(), registration.lead?.code]).toEqual([3, undefined]);
  vi.useRealTimers();
});

it('continues after a reload with the code that was sent, and stores neither code nor password', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', fakeStorage(stored));
  await setUp().goToPassword();
  expect([...stored.values()].join()).not.toMatch(/Secret123|123456/);
  const { registration, bodies, goToPassword } = setUp();
  expect(registration.input).toMatchObject({ phone: typed.phone, firstName: typed.firstName, password: '' });
  await goToPassword();
  expect([bodies('lead-1/verify').length, bodies('leads/v1/items').filter(({ phone }) => phone)]).toEqual([1, []]);
  vi.useFakeTimers({ now: Date.now() + 600_000 });
  const late = setUp();
  await late.goToPassword();
  expect(late.bodies('leads/v1/items').filter(({ phone }) => phone).length).toBe(1);
  vi.useRealTimers();
  await registration.complete('pages');
  expect(stored.size).toBe(0);
  vi.unstubAllGlobals();
});

it('finds the account after a lost response, and tries the password of an existing one only once', async () => {
  const answers = [() => Promise.reject(new TypeError('cut')), () => refusal('phone', 'phone_already_exists')];
  const lost = setUp(() => answers.shift()?.() ?? json({}));
  await lost.goToPassword();
  await expect(lost.registration.complete('pages')).rejects.toThrow();
  expect(lost.signIn).not.toHaveBeenCalled();
  await lost.registration.complete('pages');
  expect(lost.signIn).toHaveBeenCalledWith('447700900999', 'Secret123', { retries: 10 });

  let isMade = false;
  const anew = setUp(
    () => {
      isMade = true;
      return Promise.reject(new TypeError('cut'));
    },
    undefined,
    () => isMade,
  );
  await anew.goToPassword();
  await expect(anew.registration.complete('pages')).rejects.toThrow();
  await anew.registration.begin(await readContacts(anew.registration.input, countries, 'en'));
  expect(anew.signIn).toHaveBeenCalledExactlyOnceWith('447700900999', 'Secret123', { retries: 10 });
  expect(anew.registration.lead).toBeUndefined();

  const unknown = setUp();
  unknown.signIn.mockRejectedValue(new WrongPasswordException());
  await unknown.goToPassword();
  await expect(unknown.registration.complete('pages')).rejects.toMatchObject({ name: 'AccountCreatedFailure' });

  const foreign = setUp(() => refusal('email', 'email_already_exists'));
  foreign.signIn.mockRejectedValue(new Error('Wrong password'));
  await foreign.goToPassword();
  vi.useFakeTimers();
  for (const _ of [1, 2]) {
    const refused = expect(foreign.registration.complete('pages')).rejects.toThrow();
    await vi.advanceTimersByTimeAsync(1500);
    await refused;
  }
  vi.useRealTimers();
  expect(foreign.signIn.mock.calls).toEqual([1, 2].map(() => ['447700900999', 'Secret123', { retries: 0 }]));
});

it.each([
  ['a lead that is gone', 'leadId', 'lead_not_found', 'LeadEndedFailure'],
  ['a code that is too old', 'verificationCode', 'wrong_verification_code', 'LeadEndedFailure'],
  ['a country that is not served', 'countryId', 'country_id_prohibited', 'ProhibitedCountryFailure'],
])('recognises %s from the response', async (_, field, code, name) => {
  const { registration, goToPassword } = setUp(() => refusal(field, code));
  await goToPassword();
  await expect(registration.complete('pages')).rejects.toMatchObject({ name });
});
