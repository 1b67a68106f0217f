import { networkInterfaces } from 'node:os';
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { alex, setCode, signIn, submitLogin, typeCode } from './steps';

/** What a page must never show, whatever the broker answers. */
async function expectWhole(page: Page): Promise<void> {
  const shown = await page.locator('body').innerText();
  expect(shown.trim()).not.toBe('');
  expect(shown).not.toMatch(/\bundefined\b|\bnull\b|\bNaN\b|\[object/);
}

const fail = ({ steer }: Person, ...faults: readonly object[]) => Promise.all(faults.map((fault) => steer('faults', fault)));
const heal = ({ steer }: Person) => steer('faults', undefined, 'DELETE');

/** Prices on screen change. */
async function expectLive(page: Page): Promise<void> {
  const prices = () => page.getByRole('main').innerText();
  const before = await prices();
  await expect.poll(prices).not.toBe(before);
}

const unreadable = 'Unexpected error. Report has been sent to developers.';
const unreachable = 'Please check your connection and try again';

describe('a client whose broker fails', () => {
  const person = usePerson();

  it('is told why the sign-in fails, each time, and loses nothing that was typed', async () => {
    const { page } = person;
    const path = 'signin/mobile-user';
    await page.goto('/login?login-type=email');
    await page.getByLabel('Your Email').fill(alex.email);
    await page.getByLabel('Password', { exact: true }).fill(alex.password);
    for (const [fault, text] of [
      [{ kind: 'http-status', status: 500 }, 'Internal Server Error'],
      [{ kind: 'http-status', status: 503 }, 'Service Unavailable'],
      [{ kind: 'http-status', status: 400 }, 'Bad Request'],
      [{ kind: 'http-status', status: 451 }, 'Unavailable for legal reasons. Please contact Customer Support'],
      [{ kind: 'http-cut' }, unreachable],
      [{ kind: 'http-body', body: '<html>' }, unreadable],
    ] as const) {
      await heal(person);
      await fail(person, { ...fault, path });
      await page.getByRole('button', { name: 'Log in' }).click();
      await page.getByText(text).waitFor();
      await expectWhole(page);
    }
    await heal(person);
    await page.getByRole('button', { name: 'Log in' }).click();
    await page.getByText('Set a new code').waitFor();
  });

  it('gets on from every page with another try', async () => {
    const { page, steer } = person;
    const troubles = [
      { fault: { kind: 'http-status', path: 'personal/v1/current-extended', status: 500 }, text: 'Internal Server Error' },
      { fault: { kind: 'http-body', path: 'trading-accounts/v4/items', body: '[{}]' }, text: unreadable },
      { fault: { kind: 'http-cut', path: 'categories/search' }, text: unreachable },
      { fault: { kind: 'http-body', path: 'symbols/1/v1/history', body: 'null' }, text: unreadable },
    ];
    const ids = ((await fail(person, ...troubles.map(({ fault }) => fault))) as { readonly id: unknown }[]).map(({ id }) => id);
    await submitLogin(page, alex);
    await setCode(page);
    for (const [i, { text }] of troubles.entries()) {
      if (i === 3) await page.getByText('EURUSD').first().click();
      await page.getByText(text).waitFor();
      await expectWhole(page);
      await steer(`faults/${ids[i]}`, undefined, 'DELETE');
      await page.getByRole('button', { name: 'Please try again' }).click();
      await page.getByText(text).waitFor({ state: 'hidden' });
    }
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
  });

  it('gets the parts of the app that were missing without opening it anew', async () => {
    const { page, context } = person;
    const parts = /\/(userFeatures|InstrumentPage)-[^/]+\.js$/;
    const retry = () => page.getByRole('button', { name: 'Please try again' }).click();
    await context.route(parts, (route) => route.abort());
    await submitLogin(page, alex);
    await setCode(page);
    await page.getByText('Please check your connection and try again').waitFor();
    await context.unroute(parts);
    await retry();
    await page.getByText('EURUSD').first().waitFor();
    await context.route(parts, (route) => route.abort());
    await page.getByText('EURUSD').first().click();
    await page.getByText('Please check your connection and try again').waitFor();
    await context.unroute(parts);
    await retry();
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
  });

  it('trades without all that only adds to it', async () => {
    const { page } = person;
    await fail(
      person,
      { kind: 'http-hang', path: '/outside/' },
      { kind: 'http-hang', path: 'signin/device' },
      { kind: 'http-body', path: 'application-configuration', body: '{"value":{"disable_trading":[]}}' },
      { kind: 'http-body', path: 'applications/android/global', body: '{"version":{}}' },
      { kind: 'http-body', path: 'settings/v1/settings', body: '[null]' },
      { kind: 'http-cut', path: 'reference-books' },
      { kind: 'http-body', path: 'geolocation', body: '{}' },
      { kind: 'http-body', path: 'personal/v1/wallet', body: '"<b>"' },
      { kind: 'http-status', path: 'users/device', status: 503 },
      { kind: 'http-hang', path: 'trading-accounts/v1/trading-accounts' },
    );
    await signIn(page);
    await page.getByText('EURUSD').first().waitFor();
    await expectLive(page);
    for (const [tab, sight] of [
      ['Portfolio', 'No trades found'],
      ['Profile', '500001'],
    ] as const) {
      await page.getByRole('link', { name: tab }).click();
      await page.getByText(sight).first().waitFor();
      await expectWhole(page);
    }
  });
});

describe('a client on the way', () => {
  const person = usePerson();

  it('loses the network, keeps the page with all that was typed, and goes on when it is back', async () => {
    const { page, context, steer } = person;
    await signIn(page);
    await page.getByText('EURUSD').first().click();
    await page.getByRole('button', { name: /^Buy/ }).click();
    await page.getByLabel('Quantity', { exact: true }).fill('0.37');

    await fail(person, { kind: 'hub-connect', status: 503 });
    await context.setOffline(true);
    await steer('hub/drop', {});
    const strip = page.getByRole('status').filter({ hasText: 'No Internet Connection' });
    await strip.waitFor();
    expect(await page.getByLabel('Quantity', { exact: true }).inputValue()).toBe('0.37');
    await expectWhole(page);

    await heal(person);
    await context.setOffline(false);
    await strip.waitFor({ state: 'hidden' });
    await page.getByRole('button', { name: /^Confirm Buy/ }).click();
    await page.getByText(/^Bought 0.37 EURUSD/).waitFor();
  });

  it('takes the phone out of the pocket after an hour and finds live prices', async () => {
    const { page, steer } = person;
    await page.clock.install();
    await signIn(page);
    await page.getByText('EURUSD').first().waitFor();
    await steer('tokens/expire', {});
    await steer('hub/drop', {});
    await page.clock.fastForward('01:00:00');
    await expectLive(page);
    await page.getByRole('link', { name: 'Profile' }).click();
    await page.getByText('500001').first().waitFor();
    await expectWhole(page);
  });
});

describe('a client in a tunnel', () => {
  const person = usePerson({ serviceWorkers: 'allow' });

  it('opens the app all the same, and is in as soon as there is a network', async () => {
    const { page, context } = person;
    await signIn(page);
    await page.evaluate(async () => {
      const { active } = await navigator.serviceWorker.ready;
      if (active?.state !== 'activated') await new Promise((resolve) => active?.addEventListener('statechange', resolve, { once: true }));
    });
    await context.setOffline(true);
    await page.reload();
    await page.getByRole('status').filter({ hasText: 'No Internet Connection' }).waitFor();
    await typeCode(page, '123456');
    await expectWhole(page);
    await context.setOffline(false);
    await page.waitForURL(/\/markets$/);
  });
});

const address = Object.values(networkInterfaces())
  .flat()
  .find((each) => each && !each.internal && each.family === 'IPv4')?.address;

describe.skipIf(!address)('a phone that finds the app in the home network, without a certificate', () => {
  const person = usePerson({ host: address });

  it('has the whole app, and signs in again at each start', async () => {
    const { page } = person;
    await signIn(page);
    await page.getByText('EURUSD').first().waitFor();
    expect(await page.evaluate(() => isSecureContext)).toBe(false);
    await expectLive(page);
    await page.reload();
    await page.getByRole('button', { name: 'Sign in' }).waitFor();
    await signIn(page);
  });
});
