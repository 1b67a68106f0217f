import { beforeEach, describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

describe.each([true, false])('the back button, with the Navigation API: %s', (hasApi) => {
  const person = usePerson();

  beforeEach(async () => {
    // iPhones have it since version 26.2 of their system.
    if (!hasApi) await person.context.addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }));
  });

  it('closes a sheet on any page, and leaves no step that changes nothing', async () => {
    const { page } = person;
    const dialog = page.getByRole('dialog');
    const path = () => new URL(page.url()).pathname;
    await signIn(page);
    const openInstrument = () => press(page.getByText('EURUSD').first());
    const openOrder = () => press(page.getByRole('button', { name: /^Buy/ }));

    await openInstrument();
    await openOrder();
    await press(dialog.getByRole('button', { name: 'Cancel' }));
    await dialog.waitFor({ state: 'detached' });
    await press(page.getByRole('button', { name: 'Back' }));
    await page.waitForURL(/\/markets$/);
    for (const _ of [1, 2]) {
      await press(page.getByRole('button', { name: /ECN Trading Account/ }));
      await dialog.waitFor();
      await page.evaluate(() => history.back());
      await dialog.waitFor({ state: 'detached' });
      expect(path()).toBe('/1001/markets');
    }

    await openInstrument();
    await openOrder();
    await page.evaluate(() => history.back());
    await dialog.waitFor({ state: 'detached' });
    await press(page.getByRole('link', { name: 'Trading', exact: true }));
    await page.getByText('GBPUSD').first().waitFor();
    expect(path()).toBe('/1001/markets');
  });

  it('closes a payment page with the first press, and its form with the next', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await press(page.getByRole('button', { name: 'Deposit', exact: true }));
    // The latest deposits below have the same names.
    await page.getByRole('tab', { name: 'Bank card' }).waitFor();
    await press(page.getByRole('button', { name: /^Visa/ }).first());
    await press(page.getByRole('button', { name: '$200' }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.frameLocator('iframe').getByRole('button', { name: 'Pay', exact: true }).waitFor();
    await page.evaluate(() => history.back());
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.getByRole('button', { name: '$200' }).waitFor();
    await page.evaluate(() => history.back());
    await page.waitForURL('**/deposits');
  });

  it('leaves the page with the first press after a reload that has ended the support chat', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await page.frameLocator('iframe').getByText('Hello Alex Morgan').waitFor();
    await page.reload();
    await typeCode(page, '123456');
    await page.getByRole('button', { name: 'Log out' }).waitFor();
    await page.evaluate(() => history.back());
    await page.waitForURL('**/trading-accounts');
  });
});
