import { networkInterfaces } from 'node:os';
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { press } from './press';
import { alex, setCode, signIn, submitLogin, typeCode } from './steps';

/** The page must never show these texts, whatever the broker returns. */
async function expectWhole(page: Page): Promise<void> {
  const shown = await page.locator('body').innerText();
  expect(shown.trim()).not.toBe('');
  expect(shown).not.toMatch(/\bundefined\b|\bnull\b|\bNaN\b|\[object/);
}

const fail = ({ steer }: Person, ...faults: readonly object[]) => Promise.all(faults.map((fault) => steer('faults', fault)));
const heal = ({ steer }: Person) => steer('faults', undefined, 'DELETE');

/** Waits until the prices on screen change. */
async function expectLive(page: Page): Promise<void> {
  const prices = () => page.getByRole('main').innerText();
  const before = await prices();
  await expect.poll(prices).not.toBe(before);
}

const unreadable = 'Unexpected error. Report has been sent to developers.';
const unexpected = 'Unexpected error';
const unavailable = 'Service currently unavailable.';
const unreachable = 'Please check your connection and try again';

describe('a failing broker', () => {
  const person = usePerson();

  it('every failed sign-in shows its reason and keeps the input', async () => {
    const { page } = person;
    const path = 'signin/mobile-user';
    await page.goto('/login?login-type=email');
    await page.getByLabel('Your Email').fill(alex.email);
    await page.getByLabel('Password', { exact: true }).fill(alex.password);
    for (const [fault, text] of [
      [{ kind: 'http-status', status: 500 }, unexpected],
      [{ kind: 'http-status', status: 400 }, unexpected],
      [{ kind: 'http-status', status: 451 }, 'Unavailable for legal reasons. Please contact Customer Support'],
      [{ kind: 'http-cut' }, unreachable],
      [{ kind: 'http-status', status: 503 }, unavailable],
      [{ kind: 'http-body', body: '<html>' }, unavailable],
      [{ kind: 'http-body', body: '{' }, unreadable],
    ] as const) {
      await heal(person);
      await fail(person, { ...fault, path });
      await press(page.getByRole('button', { name: 'Log in' }));
      await page.getByText(text).waitFor();
      await expectWhole(page);
    }
    await heal(person);
    await press(page.getByRole('button', { name: 'Log in' }));
    await page.getByText('Set a new code').waitFor();
  });

  it('every page recovers by a retry, also without the record of the user', async () => {
    const { page, steer } = person;
    const troubles = [
      { fault: { kind: 'http-body', path: 'trading-accounts/v4/items', body: '[{}]' }, text: unreadable },
      { fault: { kind: 'http-cut', path: 'categories/search' }, text: unreachable },
      { fault: { kind: 'http-body', path: 'symbols/1/v1/history', body: 'null' }, text: unreadable },
    ];
    await fail(person, { kind: 'http-status', path: 'personal/v1/current-extended', status: 500 });
    const ids = ((await fail(person, ...troubles.map(({ fault }) => fault))) as { readonly id: unknown }[]).map(({ id }) => id);
    await submitLogin(page, alex);
    await setCode(page);
    for (const [i, { text }] of troubles.entries()) {
      if (i === 2) await press(page.getByText('EURUSD').first());
      await page.getByText(text).waitFor();
      await expectWhole(page);
      await steer(`faults/${ids[i]}`, undefined, 'DELETE');
      // The page with the details leads on as well.
      if (i === 1) {
        await press(page.getByRole('button', { name: 'Tap for more info' }));
        await page.getByRole('button', { name: 'to send to support' }).waitFor();
      }
      await press(page.getByRole('button', { name: 'Please try again' }));
    }
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
  });

  it('parts of the app that failed to load are loaded later without a restart', async () => {
    const { page, context } = person;
    const parts = /\/(userFeatures|InstrumentPage)-[^/]+\.js$/;
    const retry = () => press(page.getByRole('button', { name: 'Please try again' }));
    await context.route(parts, (route) => route.abort());
    await submitLogin(page, alex);
    await setCode(page);
    await page.getByText('Please check your connection and try again').waitFor();
    await context.unroute(parts);
    await retry();
    await page.getByText('EURUSD').first().waitFor();
    await context.route(parts, (route) => route.abort());
    await press(page.getByText('EURUSD').first());
    await page.getByText('Please check your connection and try again').waitFor();
    await context.unroute(parts);
    await retry();
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
  });

  it('trading works without the optional services', async () => {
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
      await press(page.getByRole('link', { name: tab }));
      await page.getByText(sight).first().waitFor();
      await expectWhole(page);
    }
  });
});

/** Starts to disturb the requests to a path. Returns the end of the trouble. */
type Trouble = (person: Person, path: string) => Promise<() => unknown>;

const failing =
  (fault: object): Trouble =>
  async (person, path) => {
    await fail(person, { path, ...fault });
    return () => heal(person);
  };

const late: Trouble = async ({ context }, path) => {
  let release = (): void => undefined;
  const released = new Promise<void>((resolve) => (release = resolve));
  await context.route(
    (url) => url.pathname.includes(path),
    (route) => released.then(() => route.continue()),
  );
  return release;
};

describe('without a press', () => {
  const person = usePerson();

  it.each<[string, Trouble, string, seconds: number]>([
    ['whose response was lost', failing({ kind: 'http-lost-reply' }), unreachable, 10],
    ['that is answered after half a minute', late, 'Connecting...', 30],
    ['that a web page answers', failing({ kind: 'http-body', body: '<!doctype html>' }), unavailable, 10],
    ['that no server receives for a minute', failing({ kind: 'http-cut', path: '/api/' }), unavailable, 60],
  ])('the app says why it waits for a request %s, and goes on', async (_, trouble, reason, seconds) => {
    const { page } = person;
    await page.clock.install();
    await signIn(page);
    for (const [path, open, sight] of [
      ['trading-accounts/v4/items', () => page.reload().then(() => typeCode(page, '123456')), 'EURUSD'],
      ['/api/news', () => press(page.getByRole('link', { name: 'Insights' })), 'Dollar steady'],
    ] as const) {
      const end = await trouble(person, path);
      await open();
      const told = page.getByText(reason).first();
      // Requests and timers alternate.
      await expect.poll(() => page.clock.fastForward(1000).then(() => told.isVisible())).toBe(true);
      await page.clock.fastForward(seconds * 1000);
      await expectWhole(page);
      await end();
      await expect.poll(() => page.clock.fastForward(1000).then(() => page.getByText(sight).first().isVisible())).toBe(true);
    }
  });
});

describe('a changing connection', () => {
  const person = usePerson();

  it('keeps page and input while offline, and continues when online', async () => {
    const { page, context, steer } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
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
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(/^Bought 0.37 EURUSD/).waitFor();
  });

  it.each([
    ['while it types the access code', 1],
    ['after the connection broke', 2],
  ])('connects again when the broker leaves a handshake unanswered %s', async (_, handshake) => {
    const { page, steer } = person;
    await page.clock.install();
    await signIn(page);
    await expectLive(page);
    await fail(person, { kind: 'hub-hang', hub: 'trade', times: 3 });
    if (handshake === 1) {
      await page.reload();
      await typeCode(page, '123456');
    } else await steer('hub/drop', {});
    await page.getByText('Connecting...').waitFor();
    await page.clock.fastForward(10_000);
    await expectLive(page);
  });

  it('shows live prices after an hour in the background', async () => {
    const { page, steer } = person;
    await page.clock.install();
    await signIn(page);
    await page.getByText('EURUSD').first().waitFor();
    await steer('tokens/expire', {});
    await steer('hub/drop', {});
    await page.clock.fastForward('01:00:00');
    await expectLive(page);
    await press(page.getByRole('link', { name: 'Profile' }));
    await page.getByText('500001').first().waitFor();
    await expectWhole(page);
  });
});

describe('starting offline', () => {
  const person = usePerson({ serviceWorkers: 'allow' });

  it('opens the app, and signs in as soon as there is a network', async () => {
    const { page, context, openTab } = person;
    await signIn(page);
    await page.evaluate(async () => {
      const { active } = await navigator.serviceWorker.ready;
      if (active?.state !== 'activated') await new Promise((resolve) => active?.addEventListener('statechange', resolve, { once: true }));
    });
    const site = await openTab('/site/store');
    await site.getByRole('heading', { name: 'App store' }).waitFor();
    await site.close();
    await context.setOffline(true);
    await page.reload();
    // Of a page that was reloaded, the emulation sometimes says that it is online.
    await page
      .getByRole('status')
      .filter({ hasText: /No Internet Connection|Service currently unavailable/ })
      .waitFor();
    await typeCode(page, '123456');
    await expectWhole(page);
    await context.setOffline(false);
    await page.waitForURL(/\/markets$/);
  });
});

const address = Object.values(networkInterfaces())
  .flat()
  .find((each) => each && !each.internal && each.family === 'IPv4')?.address;

describe.skipIf(!address)('an insecure origin (http in the home network)', () => {
  const person = usePerson({ host: address });

  it('the whole app works, but requires signing in at each start', async () => {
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
