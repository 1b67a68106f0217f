import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { middleOf, press, touch } from './press';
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
    await page.getByRole('alert').getByText('Trading account is read-only').waitFor();
    expect(await page.getByRole('button', { name: 'Close trade' }).count()).toBe(0);
  });

  it('closes one trade after the other in the same place, while the message about the first covers it', async () => {
    const { page, steer } = person;
    await page.clock.install();
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    for (const trades of [1, 2, 3]) {
      await press(page.getByRole('button', { name: /^Buy/ }));
      await press(page.getByRole('button', { name: /^Confirm Buy/ }));
      await page.getByText(`Trades ${trades}`).waitFor();
    }
    await press(page.getByRole('link', { name: 'Portfolio' }));
    await press(page.getByRole('button', { name: /^EURUSD/ }));
    const cross = page.getByRole('button', { name: /^Close trade/ }).nth(1);
    // What has just unfolded takes no touch yet.
    await cross.hover({ trial: true });
    // The end of the page is at the second trade.
    const { y } = await middleOf(cross);
    await page.setViewportSize({ width: 375, height: Math.round(y) + 100 });
    const place = await middleOf(cross);
    for (const left of [2, 1]) {
      await touch(page, place);
      await press(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }));
      await page.getByText('Trade closed').waitFor();
      await page.clock.fastForward(500);
      const { orders } = (await steer('state')) as { orders: { accountId: string }[] };
      expect(orders.filter(({ accountId }) => accountId === alex.accountId)).toHaveLength(left);
    }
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
