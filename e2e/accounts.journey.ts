import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { signIn, typeCode } from './steps';

/** Swipes over the selected card, in steps like a real touch screen. */
async function swipe(page: Page, distance: number): Promise<void> {
  const finger = await page.context().newCDPSession(page);
  const chosen = page.locator('li[aria-current=true]');
  // The card has stopped moving, and nothing covers it.
  await chosen.click({ trial: true });
  const card = await chosen.boundingBox();
  if (!card) throw new Error('The card is not there');
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', aside = 0) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: card.x + card.width - 20 + aside, y: card.y + 60 }],
    });
  await touch('touchStart');
  for (let step = 1; step <= 12; step++) await touch('touchMove', (distance * step) / 12);
  await touch('touchEnd');
}

/** Selects an account in the header of the markets page. */
async function selectAccount(page: Page, number: string): Promise<void> {
  await page.getByRole('button', { name: /\d{6}/ }).first().click();
  await page.getByRole('radio', { name: new RegExp(number) }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await page.getByRole('button', { name: new RegExp(number) }).waitFor();
}

describe('account switching', () => {
  const person = usePerson();

  it('selects an account by swiping, and shows the card of one selected elsewhere', async () => {
    const { page } = person;
    const tab = (name: string) => page.getByRole('link', { name, exact: true }).click();
    const chosen = page.locator('li[aria-current=true]');
    await signIn(page);
    await tab('Profile');
    await chosen.getByText('500001').waitFor();
    await swipe(page, -240);
    await chosen.getByText('700001').waitFor();

    await tab('Trading');
    await page.getByRole('button', { name: /700001/ }).click();
    await page.getByRole('radio', { name: /500001/ }).click();
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.getByRole('button', { name: /500001/ }).waitFor();
    await tab('Profile');
    await chosen.getByText('500001').waitFor();
    await expect.poll(() => chosen.evaluate((element) => Math.round(element.getBoundingClientRect().left))).toBe(16);
  });

  it('buys on the demo account after a notification about the live one', async () => {
    const { page, steer } = person;
    await signIn(page);
    await selectAccount(page, '700001');
    await page.getByText('EURUSD').first().click();
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
    const clientId = '11111111-1111-4111-8111-111111111111';
    await steer('notifications', { clientId, source: 'Trading', content: 'Stop loss', link: '/1001/portfolio' });
    await page.getByRole('button', { name: 'Stop loss' }).click();
    await page.waitForURL(/1001\/portfolio$/);
    await page.goBack();
    await page.waitForURL(/2001\/markets\/EURUSD$/);
    await page.getByRole('button', { name: /^Buy/ }).click();
    await page.getByRole('button', { name: /^Confirm Buy/ }).click();
    const orderedOn = async () => {
      const { orders } = (await steer('state')) as { orders: { id: number; accountId: string }[] };
      return orders.filter(({ id }) => id > 900_100).map(({ accountId }) => accountId);
    };
    await expect.poll(orderedOn).toEqual(['2001']);
    await page.getByRole('link', { name: 'Trading', exact: true }).click();
    await page.waitForURL(/2001\/markets$/);
  });

  it('says that the demo account was archived instead of showing the live one', async () => {
    const { page, steer } = person;
    await signIn(page);
    await selectAccount(page, '700001');
    await steer('accounts/2001', { isArchived: true });
    await page.getByText('This account is not available').waitFor();
    await page.waitForURL(/2001\/markets$/);
    await page.getByRole('button', { name: 'Choose another account' }).click();
    await page.getByRole('radio', { name: /500001/ }).click();
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.waitForURL(/1001\/markets$/);
  });

  it('says after unlocking that the account of the URL is missing', async () => {
    const { page } = person;
    await signIn(page);
    await page.goto('/9999/markets/EURUSD');
    await typeCode(page, '123456');
    await page.getByText('This account is not available').waitFor();
    expect(new URL(page.url()).pathname).toBe('/9999/markets/EURUSD');
  });

  it('going back restores the open tab and the account of the page', async () => {
    const { page } = person;
    await signIn(page);
    await page.getByText('EURUSD').first().click();
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
    await page.getByRole('link', { name: 'Portfolio', exact: true }).click();
    await page.getByRole('tab', { name: 'History' }).click();
    await page.getByRole('link', { name: 'Portfolio', exact: true }).click();
    await page.getByRole('tab', { name: 'Trades', selected: true }).waitFor();
    await page.getByRole('tab', { name: 'History' }).click();
    await page
      .getByRole('button', { name: /^XAUUSD/ })
      .first()
      .click();
    await page.getByText('Trade overview').waitFor();
    await page.goBack();
    await page.getByRole('tab', { name: 'History', selected: true }).waitFor();
    await page.getByRole('button', { name: /500001/ }).click();
    await page.getByRole('radio', { name: /700001/ }).click();
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.waitForURL(/2001\/portfolio/);
    await page.goBack();
    await page.waitForURL(/1001\/markets$/);
    await page.getByRole('button', { name: /500001/ }).waitFor();
  });
});
