import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { alex, setCode, signIn, submitLogin, typeCode } from './steps';

/** As if the address was typed, but without loading the app anew. */
const typeAddress = (page: Page, address: string) => page.evaluate((path) => history.pushState(null, '', path), address);

describe('a stranger who goes back from another site', () => {
  const person = usePerson({ keepsPages: true });

  it('finds no open app, although the browser has kept the page', async () => {
    const { page, url } = person;
    await signIn(page);
    await page.getByText('EURUSD').first().click();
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

describe('a stranger who tries codes', () => {
  const person = usePerson();

  it('has to wait after the fifth, also when the page is loaded anew', async () => {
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

describe('a client', () => {
  const person = usePerson({ host: 'localhost' });

  it('is told nothing that did not happen, whatever address is typed', async () => {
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

  it('opens the app by touch, and switches that off when the phone has forgotten it', async () => {
    const { page, context } = person;
    const device = await context.newCDPSession(page);
    await device.send('WebAuthn.enable');
    const { authenticatorId } = await device.send('WebAuthn.addVirtualAuthenticator', {
      options: { protocol: 'ctap2', transport: 'internal', hasUserVerification: true, isUserVerified: true, hasResidentKey: true },
    });
    await submitLogin(page, alex);
    await setCode(page);
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.waitForURL(/\/markets$/);
    await page.reload();
    await page.getByText('EURUSD').first().waitFor();

    await device.send('WebAuthn.clearCredentials', { authenticatorId });
    await page.getByRole('link', { name: 'Profile' }).click();
    await page.getByRole('button', { name: 'Alex Morgan' }).click();
    const touch = page.getByRole('switch', { name: 'Login with biometrics' });
    await touch.click();
    await typeCode(page, '123456');
    await expect.poll(() => touch.isChecked()).toBe(false);
  });

  it('cannot trade where trading is off, although the first to ask got no answer', async () => {
    const { page, steer } = person;
    await steer('config', { disable_trading: true });
    await steer('faults', { kind: 'http-status', path: 'application-configuration', status: 503, times: 2 });
    await submitLogin(page, alex);
    await setCode(page);
    await page.waitForURL('/trade-disabled');
  });
});
