import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { drag, press } from './press';
import { signIn, typeCode } from './steps';

/** Swipes over the selected card. */
async function swipe(page: Page, distance: number, from = 330): Promise<void> {
  const chosen = page.locator('li[aria-current=true]');
  // The card has stopped moving, and nothing covers it.
  await chosen.hover({ trial: true });
  const card = await chosen.boundingBox();
  if (!card) throw new Error('The card is not there');
  await drag(page, { x: from, y: card.y + 60 }, { x: distance, y: 0 });
}

/** Selects an account in the header of the markets page. */
async function selectAccount(page: Page, number: string): Promise<void> {
  await press(page.getByRole('button', { name: /\d{6}/ }).first());
  await press(page.getByRole('radio', { name: new RegExp(number) }));
  await press(page.getByRole('button', { name: 'Confirm' }));
  await page.getByRole('button', { name: new RegExp(number) }).waitFor();
}

describe('account switching', () => {
  const person = usePerson();

  it('selects an account by swiping, and shows the card of one selected elsewhere', async () => {
    const { page } = person;
    const tab = (name: string) => press(page.getByRole('link', { name, exact: true }));
    const chosen = page.locator('li[aria-current=true]');
    await signIn(page);
    await tab('Profile');
    await chosen.getByText('500001').waitFor();
    // There is no account before the first one; browsers would go back instead.
    await swipe(page, 260, 60);
    await swipe(page, -240);
    await chosen.getByText('700001').waitFor();

    await tab('Trading');
    await press(page.getByRole('button', { name: /700001/ }));
    await press(page.getByRole('radio', { name: /500001/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByRole('button', { name: /500001/ }).waitFor();
    await tab('Profile');
    await chosen.getByText('500001').waitFor();
    await expect.poll(() => chosen.evaluate((element) => Math.round(element.getBoundingClientRect().left))).toBe(16);
  });

  it('buys on the demo account after a notification about the live one', async () => {
    const { page, steer } = person;
    await signIn(page);
    await selectAccount(page, '700001');
    await press(page.getByText('EURUSD').first());
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
    const clientId = '11111111-1111-4111-8111-111111111111';
    await steer('notifications', { clientId, source: 'Trading', content: 'Stop loss', link: '/1001/portfolio' });
    await press(page.getByRole('button', { name: 'Stop loss' }));
    await page.waitForURL(/1001\/portfolio$/);
    await page.goBack();
    await page.waitForURL(/2001\/markets\/EURUSD$/);
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    const orderedOn = async () => {
      const { orders } = (await steer('state')) as { orders: { id: number; accountId: string }[] };
      return orders.filter(({ id }) => id > 900_100).map(({ accountId }) => accountId);
    };
    await expect.poll(orderedOn).toEqual(['2001']);
    await press(page.getByRole('link', { name: 'Trading', exact: true }));
    await page.waitForURL(/2001\/markets$/);

    // After a restart, too.
    await page.goto('/');
    await typeCode(page, '123456');
    await page.waitForURL(/2001\/markets$/);
  });

  it('says that the demo account was archived instead of showing the live one', async () => {
    const { page, steer } = person;
    await signIn(page);
    await selectAccount(page, '700001');
    await steer('accounts/2001', { isArchived: true });
    await page.getByText('This account is not available').waitFor();
    await page.waitForURL(/2001\/markets$/);
    await press(page.getByRole('button', { name: 'Choose another account' }));
    await press(page.getByRole('radio', { name: /500001/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.waitForURL(/1001\/markets$/);
    // No other account is left.
    await steer('accounts/1001', { isArchived: true });
    await press(page.getByRole('button', { name: 'Add new account' }));
    await press(page.getByRole('button', { name: 'Create' }).first());
    await page.waitForURL(/1101\/markets$/);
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
    await press(page.getByText('EURUSD').first());
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
    await press(page.getByRole('link', { name: 'Portfolio', exact: true }));
    await press(page.getByRole('tab', { name: 'History' }));
    await press(page.getByRole('link', { name: 'Portfolio', exact: true }));
    await page.getByRole('tab', { name: 'Trades', selected: true }).waitFor();
    await press(page.getByRole('tab', { name: 'History' }));
    await press(page.getByRole('button', { name: /^XAUUSD/ }).first());
    await page.getByText('Trade overview').waitFor();
    await page.getByRole('main').getByText('· 500001').waitFor();
    await page.goBack();
    await page.getByRole('tab', { name: 'History', selected: true }).waitFor();
    await press(page.getByRole('button', { name: /500001/ }));
    await press(page.getByRole('radio', { name: /700001/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.waitForURL(/2001\/portfolio/);
    await page.goBack();
    await page.waitForURL(/1001\/markets$/);
    await page.getByRole('button', { name: /500001/ }).waitFor();
  });
});
