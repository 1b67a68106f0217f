import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { readDevice } from './device';
import { press } from './press';
import { signIn, typeCode } from './steps';

const rows = (page: Page) => page.getByRole('main').getByRole('button', { name: /· \d/ });
const month = (page: Page) => page.getByRole('heading', { level: 2 }).getByRole('button');

async function openHistory(page: Page): Promise<void> {
  await signIn(page);
  await press(page.getByRole('link', { name: 'Profile' }));
  await press(page.getByRole('button', { name: 'History: All' }));
  await rows(page).nth(5).waitFor();
}

describe('the money history', () => {
  const person = usePerson();

  it('filters by type and month, opens a movement, and restores the list on return', async () => {
    const { page, steer } = person;
    await openHistory(page);
    await rows(page).nth(2).getByText('In progress').waitFor();
    await steer('movements/tx-3', { status: 5 });
    await rows(page).nth(2).getByText('Rejected').waitFor();

    await press(page.getByRole('tab', { name: 'Transfer' }));
    await expect.poll(() => rows(page).count()).toBe(3);
    const oldest = (await month(page).last().textContent()) ?? '';
    await press(month(page).last());
    await page.getByRole('dialog').getByRole('radio', { checked: true }).waitFor();
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByRole('button', { name: `${oldest}, Clear` }).waitFor();
    await expect.poll(() => month(page).allTextContents()).toEqual([oldest]);

    await press(rows(page).last());
    await page.getByText('Transfer completed').waitFor();
    await press(page.locator('footer').getByRole('button', { name: 'Close' }));
    await steer('faults', { kind: 'http-status', path: 'transactions-history', status: 500 });
    await press(page.getByRole('tab', { name: 'Deposit' }));
    await page.getByText('Oops!').waitFor();
    await steer('faults', undefined, 'DELETE');
    await press(page.getByRole('button', { name: `${oldest}, Clear` }));
    await press(page.getByRole('tab', { name: 'Transfer' }));
    await expect.poll(() => rows(page).count()).toBe(3);
  });

  it('starts a new list at its newest row, and restores the position when the month is cleared', async () => {
    const { page } = person;
    await openHistory(page);
    const tabs = page.getByRole('tablist');
    /** The first row below the tabs. */
    const firstRow = async (): Promise<string | undefined> => {
      const { y = 0, height = 0 } = (await tabs.boundingBox()) ?? {};
      for (const row of await rows(page).all()) if (((await row.boundingBox())?.y ?? 0) >= y + height) return row.innerText();
      return undefined;
    };
    const scroll = async (): Promise<void> => {
      const before = await firstRow();
      // At once, so that no movement of the wheel is left.
      await page.locator('[data-scroll-restoration-id="history"]').evaluate((list) => list.scrollBy(0, 900));
      await expect.poll(firstRow).not.toBe(before);
    };
    await scroll();
    await press(page.getByRole('tab', { name: 'Deposit' }));
    await expect.poll(firstRow).toBe(await rows(page).first().innerText());
    await press(page.getByRole('tab', { name: 'All' }));
    await scroll();
    const heading = month(page).last();
    await heading.scrollIntoViewIfNeeded();
    const left = await firstRow();
    await press(heading);
    await page.getByRole('dialog').getByRole('radio', { checked: true }).waitFor();
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByRole('button', { name: /Clear$/ }).waitFor();
    await expect.poll(firstRow).toBe(await rows(page).first().innerText());
    await press(page.getByRole('button', { name: /Clear$/ }));
    await expect.poll(firstRow).toBe(left);
  });

  it('shows cached movements offline, resumes when online, and deletes them at sign-out', async () => {
    const { page, steer } = person;
    const breakNetwork = () => steer('faults', { kind: 'http-status', path: 'transactions-history', status: 500 });
    await openHistory(page);
    await breakNetwork();
    await page.getByRole('main').hover();
    await page.mouse.wheel(0, 2000);
    const goOn = page.getByRole('button', { name: 'Please try again' });
    await goOn.waitFor();
    await steer('faults', undefined, 'DELETE');
    await press(goOn);
    await goOn.waitFor({ state: 'hidden' });
    const scrollOn = () => page.mouse.wheel(0, 2000);
    // The device keeps the last page when it is loaded.
    await expect.poll(() => scrollOn().then(() => readDevice(page))).toContain('tx-24');
    const lastRow = () => scrollOn().then(() => rows(page).last().textContent());
    await lastRow();
    const oldest = await lastRow();

    await breakNetwork();
    await page.reload();
    await typeCode(page, '123456');
    await rows(page).first().waitFor();
    await page.getByRole('main').hover();
    await expect.poll(lastRow).toBe(oldest);

    await page.goto('/trading-accounts/9999/history-activities');
    await typeCode(page, '123456');
    await page.getByText('This account is not available').waitFor();

    await press(page.getByRole('button', { name: 'Back' }));
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    await press(page.getByRole('button', { name: 'Log out' }));
    await page.waitForURL('/start');
    await expect.poll(() => readDevice(page)).not.toContain('tx-24');
  });
});
