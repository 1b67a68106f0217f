import type { Page } from 'playwright-core';
import { describe, it } from 'vitest';
import { usePerson } from './browser';
import { alex, setCode, signIn, submitLogin } from './steps';

/** Looks at something else for ten minutes. */
async function leaveForTenMinutes(page: Page): Promise<void> {
  const show = (isHidden: boolean) =>
    page.evaluate((value) => {
      Object.defineProperty(document, 'hidden', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await show(true);
  await page.clock.setSystemTime((await page.evaluate(() => Date.now())) + 600_000);
  await show(false);
}

describe('an app that stays open', () => {
  const person = usePerson();

  it('trading that is disabled and enabled later also changes in an app that stays open', async () => {
    const { page, steer } = person;
    await signIn(page);
    await steer('config', { disable_trading: true });
    await leaveForTenMinutes(page);
    await page.getByText('Please contact Customer Support').waitFor();
    await page.getByRole('button', { name: 'TALK TO US' }).click();
    await page.locator('iframe').waitFor();
    await page.goBack();
    await steer('config', { disable_trading: null });
    await leaveForTenMinutes(page);
    await page.waitForURL(/\/markets$/);
  });

  it('who signs in while trading is disabled starts on the accounts', async () => {
    const { page, steer } = person;
    await steer('config', { disable_trading: true });
    await submitLogin(page, alex);
    await setCode(page);
    await page.waitForURL('/trading-accounts');
  });
});
