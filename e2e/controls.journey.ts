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

  it.each([200, 700])('scrolls the order with a finger that has rested on a button for %i ms, which then makes no step', async (rest) => {
    const { page } = person;
    await openOrder(page);
    await page.setViewportSize({ width: 667, height: 331 });
    const more = page.getByRole('dialog').getByRole('button', { name: '+0.1' });
    await more.hover({ trial: true });
    // The browser may have scrolled as far as the sheet goes.
    await more.evaluate((button) => button.scrollIntoView({ block: 'end' }));
    const from = await middleOf(more);
    await drag(page, from, { x: 0, y: -100 }, rest);
    await expect.poll(async () => from.y - (await middleOf(more)).y).toBeGreaterThan(40);
    expect(await page.getByRole('spinbutton', { name: 'Quantity' }).inputValue()).toBe('0.01');
  });

  it('takes no press on what has just unfolded in the place of another switch', async () => {
    const { page } = person;
    await openOrder(page);
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await press(page.getByRole('button', { name: /^Trades 1/ }));
    await press(page.getByRole('button', { name: /@/ }).first());
    const unfolded = page.evaluate(
      () =>
        new Promise((resolve) => {
          const look = () => {
            const more = document.querySelector('main [aria-label="Increase: Take profit"]');
            if (more) resolve(getComputedStyle(more).pointerEvents);
          };
          new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
        }),
    );
    await press(page.getByRole('switch', { name: 'Take profit' }));
    expect(await unfolded).toBe('none');
    await press(page.getByRole('button', { name: 'Increase: Take profit' }));
  });

  it('keeps the quantity under the finger when the message about missing money disappears', async () => {
    const { page } = person;
    await openOrder(page);
    const quantity = page.getByRole('spinbutton', { name: 'Quantity' });
    await quantity.fill('40');
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    const message = page.getByRole('alert').filter({ hasText: 'Not enough funds' });
    await message.waitFor();
    const less = await middleOf(page.getByRole('dialog').getByRole('button', { name: '−0.1' }));
    for (let tap = 0; tap < 4; tap++) await touch(page, less);
    expect([await quantity.inputValue(), await message.isVisible()]).toEqual(['39.6', false]);
  });

  it('moves a switch with the finger that slides it', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await press(page.getByRole('button', { name: /^Alex Morgan/ }));
    const dark = page.getByRole('switch', { name: 'Dark mode' });
    const slides = [];
    for (const x of [25, 10, -25]) {
      await drag(page, await middleOf(dark), { x, y: 3 });
      slides.push(await dark.getAttribute('aria-checked'));
    }
    expect(slides).toEqual(['true', 'true', 'false']);
  });

  it('a press reaches its control although it leaves a field with an error, which moves everything', async () => {
    const { page } = person;
    await openOrder(page);
    await page.getByLabel('Take profit', { exact: true }).fill('1');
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
    await drag(page, await middleOf(selected), { x: -240, y: 0 });
    await press(deposit);
    await page.waitForURL('/trading-accounts/1005/deposits');
    await page.goBack();

    await page.getByRole('button', { name: /· 500005$/ }).focus();
    const isReached = () => deposit.evaluate((button) => button === document.activeElement);
    for (let stop = 0; stop < 20 && !(await isReached()); stop++) await page.keyboard.press('Tab');
    expect([await isReached(), await selected.getByText('500005').count()]).toEqual([true, 1]);
  });
});
