import type { Page } from 'playwright-core';
import { middleOf, press, touch } from './press';

export const alex = { email: 'alex@example.com', phone: '7700900123', password: 'Secret123', accountId: '1001' };

/** Types a code on the app's own keypad. */
export async function typeCode(page: Page, code: string): Promise<void> {
  const keyOf = (digit: string) => page.getByRole('button', { name: digit, exact: true });
  await keyOf('0').hover({ trial: true });
  for (const digit of code) await touch(page, await middleOf(keyOf(digit)), 50);
}

export async function submitLogin(page: Page, { email, password }: { email: string; password: string }): Promise<void> {
  await page.goto('/login?login-type=email');
  await page.getByLabel('Your Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await press(page.getByRole('button', { name: 'Log in' }));
}

export async function setCode(page: Page, code = '123456'): Promise<void> {
  await page.getByText('Set a new code').waitFor();
  await typeCode(page, code);
  await typeCode(page, code);
}

/** From an empty browser to the markets page. */
export async function signIn(page: Page, client: { email: string; password: string } = alex): Promise<void> {
  await submitLogin(page, client);
  await setCode(page);
  await page.waitForURL(/\/markets$/);
}

/** Looks at something else, or returns. */
export const setHidden = (page: Page, isHidden: boolean): Promise<void> =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'hidden', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, isHidden);

/** Looks at something else for ten minutes. */
export async function leaveForTenMinutes(page: Page): Promise<void> {
  await setHidden(page, true);
  await page.clock.setSystemTime((await page.evaluate(() => Date.now())) + 600_000);
  await setHidden(page, false);
}

/** On the profile tab: the last dot below the accounts leads to the card for a new one. */
export async function addDemoAccount(page: Page): Promise<void> {
  await press(page.locator('[data-ring]'));
  await press(page.locator('li[aria-current=true]').getByRole('button', { name: 'Add new demo account' }));
}
