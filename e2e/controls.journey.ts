import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { drag, middleOf, press, touch } from './press';
import { signIn } from './steps';

async function openOrder(page: Page): Promise<void> {
  await signIn(page);
  await press(page.getByText('EURUSD').first());
  await press(page.getByRole('button', { name: /^Buy/ }));
  await page.getByRole('dialog').waitFor();
}

describe('controls under a finger', () => {
  const person = usePerson();

  it('steps once for each press, not when the sheet is pulled by the button, and lets the user go on typing', async () => {
    const { page } = person;
    await openOrder(page);
    const quantity = page.getByRole('spinbutton', { name: 'Quantity' });
    const more = page.getByRole('dialog').getByRole('button', { name: '+0.1' });
    await drag(page, await middleOf(more), { x: 0, y: 40 });
    expect(await quantity.inputValue()).toBe('0.01');
    await quantity.fill('0.2');
    await press(more);
    expect(await quantity.inputValue()).toBe('0.3');
    await page.keyboard.press('End');
    await page.keyboard.type('5');
    expect(await quantity.inputValue()).toBe('0.35');
  });

  it('a press reaches its control although it leaves a field with an error, which moves everything', async () => {
    const { page } = person;
    await openOrder(page);
    await page.getByRole('spinbutton', { name: 'Take profit' }).fill('1');
    await press(page.getByRole('radio', { name: 'Pending' }));
    await page.getByRole('spinbutton', { name: 'When price is' }).waitFor();
    await page.getByRole('alert').filter({ hasText: 'Take Profit should be above' }).waitFor();
  });

  it('actions belong to the account in view, right after a swipe too, and the keyboard reaches them without selecting another one', async () => {
    const { page, steer } = person;
    await steer('accounts/1005', { enabled: true });
    await signIn(page, { email: 'lena@example.com', password: 'Secret123' });
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    const deposit = page.getByRole('button', { name: 'Deposit', exact: true });
    const selected = page.locator('li[aria-current=true]');
    const place = await middleOf(deposit);
    await drag(page, await middleOf(selected), { x: -240, y: 0 });
    await touch(page, place);
    await page.waitForURL('/trading-accounts/1005/deposits');
    await page.goBack();

    await page.getByRole('button', { name: /· 500005$/ }).focus();
    const isReached = () => deposit.evaluate((button) => button === document.activeElement);
    for (let stop = 0; stop < 20 && !(await isReached()); stop++) await page.keyboard.press('Tab');
    expect([await isReached(), await selected.getByText('500005').count()]).toEqual([true, 1]);
  });
});

/** Controls that lie under something else, wherever the page is scrolled to. */
const covered = (page: Page): Promise<readonly string[]> =>
  page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('button:enabled, a[href], input:enabled')]
      .filter(
        (control) => !control.closest('[data-toast], [inert], [aria-hidden=true]') && control.checkVisibility({ visibilityProperty: true }),
      )
      .filter((control) => {
        control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
        const { x, y, width, height } = control.getBoundingClientRect();
        const found = document.elementFromPoint(x + width / 2, y + height / 2);
        return width > 1 && !control.contains(found) && found?.closest('label')?.control !== control;
      })
      .map((control) => control.getAttribute('aria-label') ?? control.textContent),
  );

describe.each([
  ['upright', { width: 320, height: 568 }],
  ['sideways', { width: 812, height: 375 }],
])('a small phone held %s', (_, viewport) => {
  const person = usePerson({ viewport });

  it('covers no control for good while a message is shown', async () => {
    const { page, steer } = person;
    await signIn(page);
    const found: Record<string, readonly string[]> = {};
    for (const path of [
      '/1001/markets/EURUSD',
      '/1001/portfolio',
      '/insights',
      '/trading-accounts',
      '/trading-accounts/1001/withdraws',
      '/trading-accounts/demo/new-account',
      '/profile-details',
    ]) {
      await page.evaluate((next) => history.pushState({}, '', next), path);
      await page.locator('main button').locator('visible=true').nth(2).waitFor();
      await steer('accounts/1001', { readOnly: true });
      // Its time stops while it has the focus.
      const close = page.locator('[data-toast]').getByRole('button', { name: 'Close' });
      await close.focus();
      found[path] = await covered(page);
      await steer('accounts/1001', { readOnly: false });
      await close.press('Enter');
    }
    expect(Object.entries(found).filter(([, controls]) => controls.length > 0)).toEqual([]);
  });
});
