import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { signIn } from './steps';

interface Books {
  readonly accounts: readonly { readonly id: string; readonly balance: string; readonly equity: string }[];
  readonly movements: readonly { readonly id: string; readonly accountNumber: string; readonly accountAmount: string }[];
}

const jonas = { email: 'jonas@example.com', password: 'Secret123' };
const numberIn = (text: string | null): number => Number((text ?? '').replace('−', '-').replace(/[^\d.-]/g, ''));
const tab = (page: Page, name: string) => page.getByRole('link', { name, exact: true }).click();

describe('accounts in euros and yen', () => {
  const person = usePerson();

  it('have equal books after a transfer, a trade and a withdrawal', async () => {
    const { page, steer } = person;
    const books = async () => (await steer('state')) as Books;
    const balanceOf = async (id: string) => Number((await books()).accounts.find((account) => account.id === id)?.balance);
    const close = () => page.locator('footer').getByRole('button', { name: 'Close' }).click();
    await signIn(page, jonas);
    await tab(page, 'Profile');
    await page.getByRole('button', { name: 'Overall accounts balance' }).click();
    await page.getByText('€3,000').first().waitFor();
    await page.getByText('¥250,000').first().waitFor();

    await page.getByRole('button', { name: 'Transfer', exact: true }).click();
    await page.getByRole('button', { name: 'My account' }).click();
    await page.getByLabel('Transfer amount').fill('100');
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.getByText('Transfer completed').waitFor();
    const received = numberIn(await page.locator('main strong').first().textContent());
    expect([await balanceOf('1008'), await balanceOf('1009')]).toEqual([2900, 250_000 + received]);
    expect(Number.isInteger(received)).toBe(true);
    await close();

    await tab(page, 'Trading');
    await page.getByRole('button', { name: /^USDJPY/ }).click();
    await page.getByRole('button', { name: /^Buy/ }).click();
    await page.getByLabel('Quantity', { exact: true }).fill('0.10');
    await page.getByRole('button', { name: /^Confirm Buy/ }).click();
    await page.getByText(/^Bought 0.1 USDJPY/).waitFor();
    await tab(page, 'Portfolio');
    await page.locator('[data-symbol="USDJPY"] button').first().click();
    await page.getByRole('button', { name: /^Close trade/ }).click();
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.getByText('No trades found for the selected account.').waitFor();
    await page.getByRole('tab', { name: 'History' }).click();
    const trade = page.getByRole('button', { name: /USDJPY/ }).first();
    await trade.click();
    await page.getByText('Trade overview').waitFor();
    const profit = numberIn(await page.locator('main strong').first().textContent());
    expect(await balanceOf('1008')).toBeCloseTo(2900 + profit, 6);
    await page.goBack();

    await tab(page, 'Profile');
    await page.getByRole('button', { name: 'Withdraw', exact: true }).click();
    await page.getByRole('button', { name: /First Bank/ }).click();
    await page.getByLabel('Withdraw amount').fill('50.25');
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.getByText('Withdrawal').first().waitFor();
    await close();

    const { accounts, movements } = await books();
    for (const [id, number, traded] of [
      ['1008', '500008', profit],
      ['1009', '500009', 0],
    ] as const) {
      const moved = movements.filter((each) => each.accountNumber === number).reduce((sum, each) => sum + Number(each.accountAmount), 0);
      expect(Number(accounts.find((account) => account.id === id)?.balance)).toBeCloseTo(moved + traded, 6);
    }
    const shown = page.locator('li[aria-current=true] strong').first();
    await page.getByRole('button', { name: 'Back' }).click();
    await expect.poll(async () => numberIn(await shown.textContent())).toBe(await balanceOf('1008'));
  });
});
