import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { signIn } from './steps';

interface Books {
  readonly accounts: readonly { readonly id: string; readonly balance: string; readonly equity: string }[];
  readonly movements: readonly { readonly id: string; readonly accountNumber: string; readonly accountAmount: string }[];
}

const jonas = { email: 'jonas@example.com', password: 'Secret123' };
const numberIn = (text: string | null): number => Number((text ?? '').replace('−', '-').replace(/[^\d.-]/g, ''));
const tab = (page: Page, name: string) => press(page.getByRole('link', { name, exact: true }));

describe('accounts in euros and yen', () => {
  const person = usePerson();

  it('have equal books after a transfer, a trade and a withdrawal', async () => {
    const { page, steer } = person;
    const books = async () => (await steer('state')) as Books;
    const balanceOf = async (id: string) => Number((await books()).accounts.find((account) => account.id === id)?.balance);
    const close = () => press(page.locator('footer').getByRole('button', { name: 'Close' }));
    await signIn(page, jonas);
    await tab(page, 'Profile');
    await press(page.getByRole('button', { name: 'Show amounts' }));
    await page.getByText('€3,000').first().waitFor();
    await page.getByText('¥250,000').first().waitFor();

    await press(page.getByRole('button', { name: 'Transfer', exact: true }));
    await press(page.getByRole('button', { name: 'My account' }));
    await page.getByLabel('Transfer amount').fill('100');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Transfer completed').waitFor();
    const received = numberIn(await page.locator('main strong').first().textContent());
    expect([await balanceOf('1008'), await balanceOf('1009')]).toEqual([2900, 250_000 + received]);
    expect(Number.isInteger(received)).toBe(true);
    await close();

    await tab(page, 'Trading');
    await press(page.getByRole('button', { name: /^USDJPY/ }));
    await press(page.getByRole('button', { name: /^Buy/ }));
    await page.getByLabel('Quantity', { exact: true }).fill('0.10');
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(/^Bought 0.1 USDJPY/).waitFor();
    await tab(page, 'Portfolio');
    await press(page.locator('[data-symbol="USDJPY"] button').first());
    await press(page.getByRole('button', { name: /^Close trade/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('No trades found for the selected account.').waitFor();
    await press(page.getByRole('tab', { name: 'History' }));
    const trade = page.getByRole('button', { name: /USDJPY/ }).first();
    await press(trade);
    await page.getByText('Trade overview').waitFor();
    const profit = numberIn(await page.locator('main strong').first().textContent());
    expect(await balanceOf('1008')).toBeCloseTo(2900 + profit, 6);
    await page.goBack();

    await tab(page, 'Profile');
    await press(page.getByRole('button', { name: 'Withdraw', exact: true }));
    await page.getByText('Withdraw to:').waitFor();
    await press(page.getByRole('button', { name: /First Bank/ }));
    await page.getByLabel('Withdraw amount').fill('50.25');
    await press(page.getByRole('button', { name: 'Confirm' }));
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
    await press(page.getByRole('button', { name: 'Back' }));
    await expect.poll(async () => numberIn(await shown.textContent())).toBe(await balanceOf('1008'));
  });
});
