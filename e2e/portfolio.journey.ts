import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { alex, signIn } from './steps';

describe('the portfolio', () => {
  const person = usePerson();

  it('shows a read-only account without anything that ends a trade, and names the account on the trade', async () => {
    const { page } = person;
    await signIn(page, { email: 'lena@example.com', password: alex.password });
    await press(page.getByRole('banner').getByRole('button').first());
    await press(page.getByRole('radio', { name: /500006/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await press(page.getByRole('link', { name: 'Portfolio' }));
    const group = page.locator('[data-symbol="GBPUSD"]');
    await press(group.getByRole('button', { name: 'GBPUSD' }));
    await group.getByRole('button', { name: /@/ }).waitFor();
    expect(await group.getByRole('button').count()).toBe(2);
    await press(group.getByRole('button', { name: /@/ }));
    await page.getByText('Trade ID', { exact: true }).waitFor();
    await page.getByRole('main').getByText('· 500006').waitFor();
    expect(await page.getByRole('button', { name: 'Close trade' }).count()).toBe(0);
  });

  it('continues from the heading when the last trade was closed with the keyboard', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(/^Bought/).waitFor();
    await press(page.getByRole('link', { name: 'Portfolio' }));
    await page.getByRole('button', { name: /^EURUSD/ }).press('Enter');
    await page.getByRole('button', { name: /^Close trade/ }).press('Enter');
    await page.getByRole('button', { name: 'Confirm' }).press('Enter');
    await page.getByText('No trades found for the selected account.').waitFor();
    await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('Portfolio');
  });
});
