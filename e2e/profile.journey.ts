import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

async function openProfile(page: Page): Promise<void> {
  await signIn(page);
  await press(page.getByRole('link', { name: 'Profile' }));
  await press(page.getByRole('button', { name: 'Alex Morgan' }));
  await page.getByRole('heading', { name: 'Profile details' }).waitFor();
}

describe('the profile', () => {
  const person = usePerson({ colorScheme: 'light' });

  it('dark mode stays on after a reload', async () => {
    const { page } = person;
    const theme = () => page.locator('html').getAttribute('data-theme');
    await openProfile(page);
    expect(await theme()).toBe('light');
    await press(page.getByRole('switch', { name: 'Dark mode' }));
    await expect.poll(theme).toBe('dark');
    // Before the first paint, when the app's code is still loading.
    const code = /\/assets\/start-/;
    await page.route(code, () => undefined);
    await page.reload({ waitUntil: 'commit' });
    await expect.poll(theme).toBe('dark');
    await page.unroute(code);
    await page.reload();
    await page.waitForURL('/access-code');
    expect(await theme()).toBe('dark');
  });

  it('a new device gets the saved settings', async () => {
    const { page, context, url } = person;
    await context.grantPermissions(['notifications']);
    await openProfile(page);
    await press(page.getByRole('switch', { name: 'Dark mode' }));
    await press(page.getByRole('switch', { name: 'Notifications' }));
    await expect.poll(async () => JSON.stringify(await person.steer('requests'))).toMatch(/"enable_push\\*":/);
    const next = await context.browser()?.newContext({ baseURL: url, locale: 'en-GB', colorScheme: 'light', serviceWorkers: 'block' });
    const other = await next?.newPage();
    if (!other) throw new Error('No other phone');
    await openProfile(other);
    await expect.poll(() => other.locator('html').getAttribute('data-theme')).toBe('dark');
    await expect.poll(() => other.getByRole('switch', { name: 'Notifications' }).isChecked()).toBe(false);
    await next?.close();
  });

  it('opens the support chat, with the known name or after asking for one', async () => {
    const { page, steer } = person;
    const chat = page.frameLocator('iframe');
    await openProfile(page);
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await chat.getByText('Hello Alex Morgan').waitFor();
    await chat.getByLabel('Message').fill('My deposit');
    await steer('notifications', {
      clientId: '11111111-1111-4111-8111-111111111111',
      source: 'Broker',
      content: 'Stop loss',
      link: '/1001/portfolio',
    });
    await press(page.getByRole('button', { name: 'Stop loss' }));
    await page.waitForURL('/1001/portfolio');
    await page.goBack();
    await expect.poll(() => chat.getByLabel('Message').inputValue()).toBe('My deposit');
    await press(page.getByRole('button', { name: 'Close' }));
    await page.getByRole('heading', { name: 'Profile details' }).waitFor();

    // The locked app must not reveal its user to the support chat.
    await page.reload();
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    const sheet = page.getByRole('dialog', { name: 'Provide name and email' });
    expect(await sheet.getByLabel('Your name').inputValue()).toBe('');
    await sheet.getByLabel('Your name').fill('Sam');
    await press(sheet.getByRole('button', { name: 'TALK TO US' }));
    await sheet.getByText('cannot be less than 5').waitFor();
    await sheet.getByLabel('Your name').fill('Sam Doe');
    await sheet.getByLabel('Your Email').fill('sam@example.com');
    await press(sheet.getByRole('button', { name: 'TALK TO US' }));
    await chat.getByText('Hello Sam Doe').waitFor();
  });

  it('a step back ends a chat that is still being opened', async () => {
    const { page, steer } = person;
    const channels = [{ locale: 'en', androidChannelKey: 'key', iosChannelKey: 'key' }];
    await steer('config', { zendesk_configuration: JSON.stringify(channels) });
    await steer('faults', { kind: 'http-hang', path: 'chat/messaging' });
    await openProfile(page);
    const asked = page.waitForRequest(/chat\/messaging/);
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await asked;
    await page.goBack();
    await press(page.getByRole('button', { name: 'Language' }));
    await page.getByRole('dialog', { name: 'Language' }).waitFor();
  });

  it('keeps the name of a visitor who cannot sign in', async () => {
    const { page } = person;
    await page.goto('/login');
    const name = page.getByLabel('Your name');
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await name.fill('김민수');
    await page.getByRole('dialog').getByLabel('Your Email').fill('sam@example.com');
    await press(page.getByRole('dialog').getByRole('button', { name: 'TALK TO US' }));
    await page.frameLocator('iframe').getByText('Hello 김민수').waitFor();
    await page.reload();
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await expect.poll(() => name.inputValue()).toBe('김민수');
  });

  it('after a change only the new access code opens the app', async () => {
    const { page } = person;
    await openProfile(page);
    await press(page.getByRole('button', { name: 'Change Access Code' }));
    await page.getByText('Enter your previous code').waitFor();
    await typeCode(page, '123456');
    await page.getByText('Set a new code').waitFor();
    await typeCode(page, '246813');
    await typeCode(page, '246813');
    await press(page.getByRole('button', { name: 'Continue' }));
    await page.getByRole('heading', { name: 'Profile details' }).waitFor();

    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('Incorrect, try again').waitFor();
    await page.locator('[role=progressbar][aria-valuenow="0"]').waitFor();
    await typeCode(page, '246813');
    await page.waitForURL('/profile-details');
  });

  it('signs out although the broker does not respond, and removes all data from the screen', async () => {
    const { page, steer } = person;
    await openProfile(page);
    await steer('faults', { kind: 'http-delay', path: 'users/device', ms: 60_000 });
    await press(page.getByRole('button', { name: 'Log out' }));
    await page.getByRole('dialog', { name: 'Loading' }).waitFor();
    await page.waitForURL('/start');
    await page.getByRole('dialog', { name: 'Loading' }).waitFor({ state: 'hidden' });
    expect(await page.content()).not.toMatch(/Morgan|example\.com|\*\*\*123/);
    await page.goto('/profile-details');
    await page.waitForURL('/start');
  });

  it.each([true, false])('opens the page for editing, in a new tab where the browser allows it: %s', async (isAllowed) => {
    const { page, context } = person;
    if (!isAllowed) await page.addInitScript('window.open = () => null');
    await openProfile(page);
    const opened = isAllowed ? context.waitForEvent('page') : Promise.resolve(page);
    await press(page.getByRole('button', { name: 'Edit profile' }));
    const tab = await opened;
    await tab.waitForURL(/\/portal\//);
    expect(await tab.evaluate(() => window.opener)).toBeNull();
  });

  it('requests the deletion of the account once, and shows it from then on', async () => {
    const { page } = person;
    await openProfile(page);
    await press(page.getByRole('button', { name: 'Delete Account' }));
    const remove = page.getByRole('button', { name: 'Delete My Account' });
    expect(await remove.isDisabled()).toBe(true);
    await press(page.getByRole('checkbox'));
    await press(remove);
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Operation successful').waitFor();
    await press(page.getByRole('button', { name: 'Continue' }));
    await press(page.getByRole('button', { name: 'Delete Account' }));
    await page.getByText('Operation successful').waitFor();
    await press(page.getByRole('button', { name: 'Log Out' }));
    await page.waitForURL('/start');
  });
});
