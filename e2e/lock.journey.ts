import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { readSecrets } from './device';
import { press } from './press';
import { alex, setCode, signIn, submitLogin, typeCode } from './steps';

/** Navigates without reloading the app. */
const typeAddress = (page: Page, address: string) => page.evaluate((path) => history.pushState(null, '', path), address);

describe('the browser’s back/forward cache', () => {
  const person = usePerson({ keepsPages: true });

  it('does not reveal the unlocked app', async () => {
    const { page, url } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
    await page.evaluate(() => addEventListener('pageshow', () => console.log(`kept, hidden: ${document.documentElement.hidden}`)));
    await page.goto(`${url.replace('127.0.0.1', 'localhost')}/site/terms-and-conditions`);
    const isKept = page.waitForEvent('console', (message) => message.text() === 'kept, hidden: true');
    await page.evaluate(() => void setTimeout(() => history.back()));
    await isKept;
    await page.waitForURL('/access-code');
    await typeCode(page, '123456');
    await page.waitForURL('/1001/markets/EURUSD');
  });
});

describe('wrong access codes', () => {
  const person = usePerson();

  it('are blocked for a while after the fifth, also after a reload', async () => {
    const { page } = person;
    await page.clock.install();
    await signIn(page);
    await page.goto('/');
    for (let i = 0; i < 5; i++) {
      await page.getByRole('progressbar', { name: 'Enter your access code' }).and(page.locator('[aria-valuenow="0"]')).waitFor();
      await page.keyboard.type('000000');
      await page.getByText(i < 4 ? 'Incorrect, try again' : 'Too many wrong codes').waitFor();
    }
    await page.reload();
    await page.getByText('Too many wrong codes').waitFor();
    await page.keyboard.type('123456');
    expect(await page.getByRole('timer').innerText()).toMatch(/^00:[0-3]\d$/);
    await page.clock.fastForward(31_000);
    await page.getByRole('timer').waitFor({ state: 'hidden' });
    await typeCode(page, '123456');
    await page.waitForURL(/\/markets$/);
  });
});

describe('app lock', () => {
  const person = usePerson({ host: 'localhost' });

  it('shows no success page whose URL was typed', async () => {
    const { page } = person;
    await signIn(page);
    for (const [address, instead] of [
      ['/profile-details/delete-success', '/profile-details'],
      ['/error', '/1001/markets'],
      ['/access-code-setup-success', '/profile-details'],
      ['/user-verification-success', '/profile-details'],
      ['/new-password/password-change', '/change-password/phone'],
      ['/trade-disabled', '/1001/markets'],
      ['/update?available-version=9.0.0', '/1001/markets'],
    ] as const) {
      await typeAddress(page, address);
      await page.waitForURL(instead);
    }
  });

  it('signing in again ends the session that nobody could end on the locked page', async () => {
    const { page } = person;
    const enter = async () => {
      const [response] = await Promise.all([page.waitForResponse(/signin\/mobile-user/), signIn(page)]);
      const { accessToken } = await response.json();
      return async () => {
        const headers = { Authorization: `Bearer ${accessToken}` };
        return (await page.request.get('/api/personal/v1/current-extended', { headers })).status();
      };
    };
    const first = await enter();
    await page.reload();
    await press(page.getByRole('button', { name: 'EXIT' }));
    await page.waitForURL('/start');
    expect(await first()).toBe(200);
    const second = await enter();
    expect([await first(), await second()]).toEqual([401, 200]);
  });

  it('keeps the tokens from scripts that run on the locked page', async () => {
    const { page, context } = person;
    const tokens: string[] = [];
    page.on('response', async (response) => {
      if (/signin\/mobile-user|token\/refresh/.test(response.url())) tokens.push((await response.json()).refreshToken);
    });
    const device = await context.newCDPSession(page);
    await device.send('WebAuthn.enable');
    const { authenticatorId } = await device.send('WebAuthn.addVirtualAuthenticator', {
      options: {
        protocol: 'ctap2',
        ctap2Version: 'ctap2_1',
        transport: 'internal',
        hasUserVerification: true,
        isUserVerified: true,
        hasResidentKey: true,
        // Derives the key of the stored tokens.
        hasPrf: true,
      },
    });
    await submitLogin(page, alex);
    await setCode(page);
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.waitForURL(/\/markets$/);
    await page.reload();
    await page.getByText('EURUSD').first().waitFor();

    await device.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: false });
    await page.reload();
    await press(page.getByRole('button', { name: 'Use access code' }));
    const { credentials } = await device.send('WebAuthn.getCredentials', { authenticatorId });
    expect(credentials.map(({ isResidentCredential }) => isResidentCredential)).toEqual([true]);
    const secrets = await readSecrets(page);
    expect(secrets.length).toBeGreaterThan(3);
    expect(tokens.length).toBeGreaterThan(1);
    expect(secrets.filter((text) => /accessToken/.test(text) || tokens.some((token) => text.includes(token)))).toEqual([]);
    await typeCode(page, '123456');
    await page.waitForURL(/\/markets$/);
  });

  it('unlocks by biometrics, and disables them when the device has lost the credential', async () => {
    const { page, context } = person;
    const device = await context.newCDPSession(page);
    await device.send('WebAuthn.enable');
    const { authenticatorId } = await device.send('WebAuthn.addVirtualAuthenticator', {
      options: { protocol: 'ctap2', transport: 'internal', hasUserVerification: true, isUserVerified: true, hasResidentKey: true },
    });
    await submitLogin(page, alex);
    await setCode(page);
    await press(page.getByRole('button', { name: 'Confirm' }));
    // This device derives no secrets.
    await page.getByText('replaces the access code, but protects your account less').waitFor();
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.waitForURL(/\/markets$/);
    await device.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: false });
    await page.reload();
    await page.getByRole('button', { name: 'Tap to try again' }).waitFor();
    expect(new URL(page.url()).pathname).toBe('/access-code');
    await device.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: true });
    await press(page.getByRole('button', { name: 'Tap to try again' }));
    await page.getByText('EURUSD').first().waitFor();

    await device.send('WebAuthn.clearCredentials', { authenticatorId });
    await press(page.getByRole('link', { name: 'Profile' }));
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    const touch = page.getByRole('switch', { name: 'Login with biometrics' });
    await press(touch);
    await typeCode(page, '123456');
    await expect.poll(() => touch.isChecked()).toBe(false);
  });

  it('the right code opens the app although the record of its user cannot be loaded', async () => {
    const { page, steer } = person;
    await signIn(page);
    for (const fault of [{ kind: 'http-status', status: 500 }, { kind: 'http-hang' }]) {
      await steer('faults', { ...fault, path: 'current-extended' });
      await page.goto('/1001/portfolio');
      await typeCode(page, '123456');
      await page.waitForURL('/1001/portfolio');
      await steer('faults', undefined, 'DELETE');
      await press(page.getByRole('link', { name: 'Profile' }));
      await page.getByRole('button', { name: 'Alex Morgan' }).waitFor();
    }
  });

  it('going back from a failed start tries it again, and does not show an empty profile', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile' }));
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    await page.waitForURL('/profile-details');
    await steer('faults', { kind: 'http-status', path: 'trading-accounts/v4/items', status: 500 });
    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('Please try again').waitFor();
    await steer('faults', undefined, 'DELETE');
    await page.evaluate(() => history.back());
    await page.getByText('500001').waitFor();
  });

  it('trading stays disabled where the configuration says so, although its first request failed', async () => {
    const { page, steer } = person;
    await steer('config', { disable_trading: true });
    await steer('faults', { kind: 'http-status', path: 'application-configuration', status: 503, times: 2 });
    await submitLogin(page, alex);
    await setCode(page);
    await page.waitForURL('/trading-accounts');
    await press(page.getByRole('link', { name: 'Trading' }));
    await page.waitForURL('/trade-disabled');
  });
});
