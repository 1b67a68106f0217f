import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { press } from './press';
import { alex, setCode, signIn, submitLogin, typeCode } from './steps';

async function codeOf(person: Person): Promise<string> {
  const codes = (await person.steer('codes')) as readonly { readonly code: string }[];
  expect(codes).toHaveLength(1);
  return codes[0]?.code ?? '';
}

describe('signing in', () => {
  const person = usePerson();

  it('signs in by phone, sets an access code and opens live markets', async () => {
    const { page } = person;
    await page.goto('/start');
    await press(page.getByRole('button', { name: 'Sign in' }));
    await press(page.getByLabel('Phone number'));
    await page.keyboard.type(`+44${alex.phone}`);
    // Enter moves on to the password, then submits the form.
    await page.keyboard.press('Enter');
    await page.keyboard.type(alex.password);
    await page.keyboard.press('Enter');
    await page.getByText('Set a new code').waitFor();
    // Outside the app the sign-in would be lost.
    await page.goBack();
    await setCode(page);
    await page.waitForURL('/1001/markets');
    await page.getByText('EURUSD').first().waitFor();
    expect(await page.evaluate(() => history.state.__TSR_index)).toBe(0);
  });

  it('shows the error at its field, and keeps the input', async () => {
    const { page } = person;
    await submitLogin(page, { email: ' Alex@Example.com ', password: 'Wrong1234' });
    const password = page.getByLabel('Password', { exact: true });
    await expect.poll(() => password.getAttribute('aria-invalid')).toBe('true');
    expect(await page.getByLabel('Your Email').getAttribute('aria-invalid')).toBe('true');
    expect(await page.getByLabel('Your Email').inputValue()).toBe(alex.email);
    // Users often tap the label above the input.
    await press(page.getByText('Password', { exact: true }));
    expect(await password.evaluate((field) => field === document.activeElement)).toBe(true);
    await page.getByLabel('Your Email').fill('alex@example.co');
    expect(await password.getAttribute('aria-invalid')).toBe(null);
    await page.getByLabel('Your Email').fill(alex.email);
    await password.fill(alex.password);
    await press(page.getByRole('button', { name: 'Log in' }));
    await page.getByText('Set a new code').waitFor();
  });

  it('a returning user opens the requested page after the access code', async () => {
    const { page, steer } = person;
    await signIn(page);
    await page.goto('/1001/portfolio');
    await page.waitForURL('/access-code');
    // The first response is lost.
    await steer('faults', { kind: 'http-lost-reply', path: 'token/refresh', times: 1 });
    await typeCode(page, '123456');
    await page.waitForURL('/1001/portfolio');
  });

  it('waits for a slow broker, and reports one that is down', async () => {
    const { page, steer } = person;
    await steer('faults', { kind: 'http-status', path: 'signin/mobile-user', status: 503, times: 1 });
    await submitLogin(page, alex);
    await page.getByRole('alert').first().waitFor();
    await steer('faults', { kind: 'http-delay', path: '', ms: 800 });
    await press(page.getByRole('button', { name: 'Log in' }));
    await setCode(page);
    await page.waitForURL(/\/markets$/);
  });

  it('a phone without free space keeps nobody from their trades', async () => {
    const { page } = person;
    await page.addInitScript(() => {
      const { put, add } = IDBObjectStore.prototype;
      // Fails later than the call, as a write without space does: the key exists.
      IDBObjectStore.prototype.put = function (value, key) {
        put.call(this, value, key);
        return add.call(this, value, key);
      };
    });
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(/^Bought .* EURUSD at/).waitFor();
    await page.reload();
    await page.waitForURL('/start');
  });

  it('a phone that cannot open its storage shows the start page, and finds the session later', async () => {
    const { page } = person;
    await page.addInitScript(() => {
      if (!sessionStorage.getItem('broken')) return;
      IDBFactory.prototype.open = () => {
        throw new DOMException('Internal error opening backing store', 'UnknownError');
      };
    });
    await signIn(page);
    await page.reload();
    await page.waitForURL('/access-code');
    await page.evaluate(() => sessionStorage.setItem('broken', 'true'));
    await page.reload();
    await page.getByRole('button', { name: 'Sign in' }).waitFor();
    await page.evaluate(() => sessionStorage.removeItem('broken'));
    await page.reload();
    await typeCode(page, '123456');
    await page.waitForURL(/\/markets$/);
  });

  it('changes the password although the response is lost, and needs the new one then', async () => {
    const { page, steer } = person;
    await signIn(page);
    await page.goto('/change-password/phone');
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: 'Send code' }));
    await page.getByLabel('Verification code').waitFor();
    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('alex@example.com and +44 7700 900123').waitFor();
    await page.getByLabel('Verification code').fill('123456');
    await page.getByLabel('Current Password').fill(alex.password);
    await page.getByLabel('New Password').fill('Fresh1234');
    await page.getByLabel('Confirm Password').fill('Fresh1234');
    await steer('faults', { kind: 'http-status', path: 'profile/password', status: 500, times: 1 });
    await press(page.getByRole('button', { name: 'Change Password' }));
    await press(page.getByText('Tap for details'));
    await press(page.getByRole('button', { name: 'Ok' }));
    await steer('faults', { kind: 'http-lost-reply', path: 'profile/password', times: 1 });
    await press(page.getByRole('button', { name: 'Change Password' }));
    await page.waitForURL('/start');
    await page.getByText('Password has been changed').waitFor();
    await submitLogin(page, { email: alex.email, password: 'Fresh1234' });
    await page.getByText('Set a new code').waitFor();
  });

  it('resets a forgotten password with a code', async () => {
    const { page, steer } = person;
    await page.goto('/login');
    const phone = page.getByLabel('Phone number');
    await phone.fill('Tel. 7700 900123');
    expect(await phone.inputValue()).toBe('7700 900123');
    await phone.fill('');
    // Many type their e-mail address, whatever the field is for.
    await page.keyboard.type(alex.email);
    await press(page.getByText('Forgot password?'));
    await press(page.getByRole('button', { name: 'Send code' }));
    await page.getByLabel('Verification code').waitFor();
    await page.reload();
    await page.getByText(alex.email).waitFor();
    const code = page.getByLabel('Verification code');
    await page.getByLabel('New Password').fill('Fresh1234');
    await page.getByLabel('Confirm Password').fill('Fresh1234');
    const right = await codeOf(person);
    for (let i = 0; i < 5; i++) {
      await code.fill(`00000${i}`);
      await Promise.all([page.waitForResponse(/email\/password/), press(page.getByRole('button', { name: 'Set password' }))]);
      await code.and(page.locator('[aria-invalid=true]')).waitFor();
    }
    await page.getByText('Too many wrong codes. Please request a new one.', { exact: true }).waitFor();
    await press(page.getByRole('button', { name: 'Resend' }));
    await code.and(page.locator('[aria-invalid=true]')).waitFor({ state: 'hidden' });
    await code.fill(right);
    expect(page.url()).not.toContain('alex');
    await steer('faults', { kind: 'http-lost-reply', path: 'email/password', times: 1 });
    await press(page.getByRole('button', { name: 'Set password' }));
    await page.waitForURL(/\/login/);
    await page.getByText('Password has been changed').waitFor();
    // Nothing of the app is below: the used form cannot be opened again.
    expect(await page.evaluate(() => history.state.__TSR_index)).toBe(0);
    await submitLogin(page, { email: alex.email, password: 'Fresh1234' });
    await page.getByText('Set a new code').waitFor();
  });
});

describe('the access code', () => {
  const person = usePerson();

  it.each([
    '/',
    '/start',
    '/login',
    '/access-code-setup',
    '/access-code-setup?behavior=change-pin-code',
    '/1001/markets',
    '/change-password/phone',
  ])('protects %s', async (address) => {
    const { page } = person;
    await signIn(page);
    await page.goto(address);
    await page.waitForURL('/access-code');
    await page.goBack().catch(() => undefined);
    const tab = await person.openTab(address);
    await tab.waitForURL('/access-code');
    await typeCode(tab, '654321');
    expect(new URL(tab.url()).pathname).toBe('/access-code');
  });
});

describe('two tabs', () => {
  const person = usePerson();

  it('refresh an expired session once, and sign out together', async () => {
    const { page, context, steer } = person;
    await signIn(page);
    const other = await person.openTab('/');
    await typeCode(other, '123456');
    await other.waitForURL(/\/markets$/);

    const both = (run: (tab: Page) => Promise<unknown>) => Promise.all([page, other].map(run));
    await both((tab) => tab.goto('/'));
    let refreshes = 0;
    let unlocked: Promise<unknown> | undefined;
    // No new token until both tabs have read the old ones.
    await context.route(/token\/refresh/, async (route) => {
      refreshes++;
      await unlocked;
      await route.continue();
    });
    // Clicks in two tabs need their tab in front, one after the other.
    unlocked = both(async (tab) => {
      await tab.getByRole('button', { name: 'EXIT' }).waitFor();
      await tab.keyboard.type('123456');
      await tab.waitForURL(({ pathname }) => pathname !== '/access-code');
    });
    await both((tab) => tab.waitForURL(/\/markets$/));
    expect(refreshes).toBe(1);

    await press(page.getByRole('link', { name: 'Profile' }));
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    await steer('faults', { kind: 'http-status', method: 'DELETE', path: 'users/device', status: 503, times: 1 });
    // Otherwise copied tokens would stay valid for weeks.
    const endsSession = page.waitForResponse((response) => response.request().method() === 'DELETE' && response.ok());
    await press(page.getByRole('button', { name: 'Log out' }));
    await endsSession;
    await both((tab) => tab.waitForURL('/start'));
  });
});
