import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { readDevice } from './device';
import { press } from './press';
import { alex, setCode } from './steps';

const mia = { phone: '7700900999', email: 'mia@example.com', password: 'Secret123' };

const pressButton = (page: Page, name: string) => press(page.getByRole('button', { name, exact: true }));
const wrong = (page: Page, label: string) => page.getByLabel(label, { exact: true }).and(page.locator('[aria-invalid=true]')).waitFor();
/** The error message of a field. */
const toldAt = (page: Page, label: string) =>
  page.getByLabel(label, { exact: true }).evaluate((field) => {
    const note = document.getElementById(field.getAttribute('aria-describedby') ?? '');
    return note?.textContent;
  });

const phone = 'Mobile phone number';
const email = 'Your Email';

async function giveContacts(page: Page, contacts: { readonly phone: string; readonly email: string } = mia): Promise<void> {
  await page.getByLabel(phone).fill(contacts.phone);
  await page.getByLabel(email).fill(contacts.email);
  // Enter moves on to the terms.
  await page.keyboard.press('Enter');
  if (!(await page.getByRole('checkbox').isChecked())) await page.keyboard.press('Space');
  await pressButton(page, 'Continue');
}

async function giveCode({ page, steer }: Person): Promise<void> {
  const field = page.getByLabel('Validation code');
  await field.waitFor();
  const [newest] = (await steer('codes')) as readonly { readonly code: string }[];
  // As it is written in the message.
  await field.fill(newest?.code.replace(/(...)/, '$1 ') ?? '');
  await pressButton(page, 'Submit');
}

async function giveName(page: Page): Promise<void> {
  await page.getByLabel('First name').fill('Mia');
  await page.keyboard.press('Enter');
  await page.keyboard.type('Stone');
  await page.keyboard.press('Enter');
}

/** Status codes of all calls that tried to create an account. */
async function registrations({ steer }: Person): Promise<readonly number[]> {
  const calls = (await steer('requests')) as readonly { readonly method: string; readonly path: string; readonly status: number }[];
  return calls.filter(({ method, path }) => method === 'POST' && path.endsWith('/registration')).map(({ status }) => status);
}

describe('registration', () => {
  const person = usePerson();

  it('a new user opens a first trade', async () => {
    const { page } = person;
    await page.goto('/?utm_source=partner&utm_campaign=spring');
    await pressButton(page, 'Get started');
    const lead = page.waitForRequest(/leads\/v1\/items$/);
    // Digits from an Arabic keyboard.
    await giveContacts(page, { phone: '٧٧٠٠٩٠٠٩٩٩', email: ' Mia@Example.com ' });
    expect((await lead).postDataJSON().sourceFormUrl).toContain('utm_campaign=spring&utm_source=partner');
    // Many phones reload the page while the user reads the message with the code.
    await page.getByLabel('Validation code').waitFor();
    await page.reload();
    await giveCode(person);
    await giveName(page);
    const password = page.getByLabel('Password', { exact: true });
    await password.waitFor();
    // Going back keeps the input and requests no new code.
    await page.goBack();
    await page.getByLabel('First name').waitFor();
    await page.goBack();
    await pressButton(page, 'Continue');
    await page.getByLabel('First name').waitFor();
    expect(await page.getByLabel('First name').inputValue()).toBe('Mia');
    await pressButton(page, 'Submit');
    // Suggested passwords may be longer than the broker accepts; they must not be truncated silently.
    await password.fill('Suggested-Secret-123');
    expect(await password.inputValue()).toBe('Suggested-Secret-123');
    await password.fill(mia.password);
    await press(page.getByRole('button', { name: 'Complete registration' }), { times: 2 });
    await setCode(page);
    await page.waitForURL(/\/markets$/);
    expect(await registrations(person)).toEqual([200]);
    const kept = await readDevice(page);
    expect(kept).toContain('SubmitVerificationCodeEvent');
    expect([mia.password, mia.phone, mia.email, 'Stone'].filter((secret) => kept.includes(secret))).toEqual([]);

    await press(page.getByRole('button', { name: /500101/ }));
    await press(page.getByRole('radio', { name: /700101/ }));
    await pressButton(page, 'Confirm');
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(/^Bought .* EURUSD/).waitFor();
  });

  it('errors of the broker appear at their fields, and the input stays', async () => {
    const { page, steer } = person;
    const refuse = (path: string, field: string, code: string) =>
      steer('faults', { kind: 'http-status', method: 'POST', path, status: 400, field, code, times: 1 });
    await steer('faults', { kind: 'http-body', path: 'attribution', body: '{"campaign":"spring","deep_link_value":"/profile-details"}' });
    await page.goto('/registration');

    await giveContacts(page, { ...mia, phone: '+48 512 345 678' });
    await wrong(page, phone);
    expect(await toldAt(page, phone)).toBe('Enter a valid phone number from your country of residence.');
    await giveContacts(page, { ...mia, phone: alex.phone });
    await wrong(page, phone);
    expect(await toldAt(page, phone)).toBe('An account with this phone number already exists');
    await page.goBack();
    expect(await toldAt(page, phone)).toBe('');
    await giveContacts(page, { ...mia, email: alex.email });
    await wrong(page, email);
    await pressButton(page, 'Log in');
    await page.getByText('Forgot password?').waitFor();
    expect(await page.getByLabel(email).inputValue()).toBe(alex.email);
    await page.goBack();
    expect(await page.getByLabel(phone).inputValue()).toMatch(/^7700 ?900999$/);
    await steer('faults', { kind: 'http-status', path: 'leads', status: 503, times: 1 });
    await giveContacts(page);
    await page.getByRole('alert').waitFor();
    await pressButton(page, 'Continue');

    await page.getByLabel('Validation code').fill('111111');
    await pressButton(page, 'Submit');
    await wrong(page, 'Validation code');
    await giveCode(person);
    await giveName(page);

    await page.getByLabel('Password', { exact: true }).fill(mia.password);
    await refuse('registration', 'password', 'invalid_value');
    await pressButton(page, 'Complete registration');
    await wrong(page, 'Password');
    await refuse('registration', 'countryId', 'country_id_prohibited');
    await pressButton(page, 'Complete registration');
    await page.waitForURL(/\/registration$/);
    await pressButton(page, 'Continue');
    await page.getByText('We cannot provide services for this country', { exact: true }).waitFor();
    await page.reload();
    await giveContacts(page);
    await giveCode(person);
    await giveName(page);

    // The account exists, but the response was lost.
    await steer('faults', { kind: 'http-lost-reply', method: 'POST', path: 'registration', times: 1 });
    await page.getByLabel('Password', { exact: true }).fill(mia.password);
    await pressButton(page, 'Complete registration');
    // Some browsers resend the request themselves.
    const entered = page.getByText('Set a new code');
    await entered.or(page.getByRole('alert')).first().waitFor();
    if (!(await entered.isVisible())) await pressButton(page, 'Complete registration');
    await setCode(page);
    await page.waitForURL('/profile-details');
  });

  it('asks for another code after five wrong ones', async () => {
    const { page } = person;
    await page.goto('/registration');
    await giveContacts(page);
    const code = page.getByLabel('Validation code');
    for (let i = 0; i < 5; i++) {
      await code.fill(`00000${i}`);
      await Promise.all([page.waitForResponse(/verify$/), pressButton(page, 'Submit')]);
      await wrong(page, 'Validation code');
    }
    const isUsedUp = page.getByText('Too many wrong codes. Please request a new one.', { exact: true });
    await isUsedUp.waitFor();
    await page.reload();
    await isUsedUp.waitFor();
    await pressButton(page, 'Resend');
    await isUsedUp.waitFor({ state: 'hidden' });
    await giveCode(person);
    await page.getByLabel('First name').waitFor();
  });

  it('all steps are on one page if the configuration says so', async () => {
    const { page, steer } = person;
    await steer('config', { is_legacy_registration: true });
    // Opening a later step by its URL leads to the first one.
    await page.goto('/registration/enter-password');
    await page.waitForURL('/registration_legacy');
    const giveAll = async (address: string): Promise<void> => {
      await page.getByLabel(phone).fill(mia.phone);
      await page.getByLabel(email).fill(address);
      await page.getByLabel('Password', { exact: true }).fill(mia.password);
      await pressButton(page, 'Next');
    };
    await giveAll(alex.email);
    await page.getByText('An account with this email already exists').waitFor();
    await pressButton(page, 'Log in');
    await page.getByText('Forgot password?').waitFor();
    expect(await page.getByLabel(email).inputValue()).toBe(alex.email);
    await page.goto('/registration');
    await giveAll(mia.email);
    await giveCode(person);
    await giveName(page);
    await setCode(page);
    await page.waitForURL(/\/markets$/);
  });
});

describe('a phone whose language is of an unsupported country', () => {
  const person = usePerson({ locale: 'en-US' });

  it('leaves the country open until the broker knows where the user is', async () => {
    const { page } = person;
    let answer = (): void => undefined;
    const answered = new Promise<void>((resolve) => (answer = resolve));
    await page.route('**/geolocation/current', (route) => answered.then(() => route.continue()));
    const asked = page.waitForRequest('**/geolocation/current');
    await page.clock.install();
    await page.goto('/registration');
    await page.getByLabel(email).fill(mia.email);
    await asked;
    await page.clock.fastForward(5000);
    expect(await page.getByText('United States').count()).toBe(0);
    answer();
    await page.getByText('United Kingdom').waitFor();
    expect(await page.getByRole('dialog').count()).toBe(0);
  });
});
