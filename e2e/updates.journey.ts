import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { useReleases } from './releases';
import { signIn, typeCode } from './steps';

/** Its name differs in every version. */
const versionOf = (page: Page) => page.evaluate(() => document.querySelector<HTMLScriptElement>('script[type=module]')?.src);

const codePage = (page: Page) => page.getByRole('button', { name: '1', exact: true });

describe('an app that stays open when a new version is released', () => {
  const { folder, release } = useReleases();
  const person = usePerson({ app: folder });

  it('opens pages whose files are gone in the new version', async () => {
    const { page } = person;
    await signIn(page);
    const before = await versionOf(page);
    release();
    await press(page.getByRole('link', { name: 'Insights' }));
    await codePage(page).waitFor();
    expect(await versionOf(page)).not.toBe(before);
    await typeCode(page, '123456');
    await page.waitForURL('/insights');
  });
});

describe('an installed app', () => {
  const { folder, release } = useReleases();
  const person = usePerson({ app: folder, serviceWorkers: 'allow' });
  const installed = (page: Page) => page.evaluate('navigator.serviceWorker.ready.then(() => undefined)');

  const announceUpdate = (force: boolean) => {
    const update = {
      os: 'android',
      version: '99.0.0',
      buildType: 'release',
      tenant: 'global',
      force,
      url: `${person.url}/site/store`,
    };
    return person.steer('faults', { kind: 'http-body', path: 'applications/android/global', body: JSON.stringify(update) });
  };

  it('runs a new version from the second start on', async () => {
    const { page, openTab } = person;
    await page.goto('/start');
    await installed(page);
    const before = await versionOf(page);
    release();
    // The first start finds it, and installs it in the background.
    const first = await openTab('/start');
    expect(await versionOf(first)).toBe(before);
    const isReplaced = async () => {
      const registration = await navigator.serviceWorker.getRegistration();
      const versions = (await caches.keys()).filter((name) => name.startsWith('app-'));
      return versions.length === 2 && !registration?.installing && !registration?.waiting;
    };
    // Each file of the app is stored once more, which takes a minute on a busy machine.
    await expect.poll(() => first.evaluate(isReplaced), { timeout: 150_000 }).toBe(true);
    // What was open before still finds its own files.
    await press(page.getByRole('button', { name: 'Get started' }));
    await page.getByRole('button', { name: 'Continue' }).waitFor();
    const second = await openTab('/start');
    expect(await versionOf(second)).not.toBe(before);
  });

  it('updates itself when the broker requires it, and continues on the same page', async () => {
    const { page, steer } = person;
    await signIn(page);
    await installed(page);
    const before = await versionOf(page);
    await announceUpdate(true);
    await page.goto('/insights');
    await page.getByText('The new version is not available yet.').waitFor();
    expect(await page.getByRole('button', { name: 'Go to app store' }).count()).toBe(0);
    release();
    await steer('faults', undefined, 'DELETE');
    await press(page.getByRole('button', { name: 'Update' }));
    await codePage(page).waitFor();
    expect(await versionOf(page)).not.toBe(before);
    await typeCode(page, '123456');
    await page.waitForURL('/insights');
  });

  it('updates itself on a full phone, too', async () => {
    const { page, context, url } = person;
    await signIn(page);
    await installed(page);
    const before = await versionOf(page);
    release();
    await announceUpdate(true);
    const phone = await context.newCDPSession(page);
    await phone.send('Storage.overrideQuotaForOrigin', { origin: url, quotaSize: 1 });
    await page.goto('/insights');
    await expect.poll(() => versionOf(page)).not.toBe(before);
  });

  it('asks again whether an update is required', async () => {
    const { page, steer } = person;
    await signIn(page);
    await installed(page);
    await announceUpdate(true);
    await page.goto('/insights');
    await page.getByText('The new version is not available yet.').waitFor();
    await steer('faults', undefined, 'DELETE');
    await press(page.getByRole('button', { name: 'Update' }));
    await typeCode(page, '123456');
    await page.waitForURL('/insights');
  });

  it('leaves an optional update to the user', async () => {
    const { page } = person;
    await signIn(page);
    await installed(page);
    release();
    await announceUpdate(false);
    await page.reload();
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: 'Later' }));
    await page.waitForURL(/\/markets$/);
  });

  it('starts again after a web page was cached as its code', async () => {
    const { page } = person;
    await page.goto('/start');
    await installed(page);
    await page.evaluate(async () => {
      for (const name of await caches.keys()) {
        const cache = await caches.open(name);
        const code = (await cache.keys()).filter(({ url }) => /\/start-[^/]+\.js$/.test(url));
        for (const file of code) await cache.put(file, new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } }));
      }
    });
    await page.reload();
    await page.getByRole('button', { name: 'Get started' }).waitFor();
  });
});
