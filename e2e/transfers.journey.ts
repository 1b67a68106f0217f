import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

interface Books {
  readonly accounts: readonly { readonly id: string; readonly balance: string }[];
}

describe('transfers between dollars, cents and the e-wallet', () => {
  const person = usePerson();

  it('move the amount that was previewed', async () => {
    const { page } = person;
    const balances = async () => {
      const { accounts } = (await person.steer('state')) as Books;
      return ['1004', '1007'].map((id) => accounts.find((account) => account.id === id)?.balance);
    };
    await signIn(page, { email: 'lena@example.com', password: 'Secret123' });
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    const open = () => press(page.getByRole('button', { name: 'Transfer', exact: true }));
    const amount = page.getByLabel('Transfer amount');

    await open();
    await press(page.getByRole('button', { name: 'My account' }));
    await amount.fill('12.5');
    await page.getByText('must be an integer').waitFor();
    await amount.fill('300');
    await page.getByText('30,000', { exact: true }).waitFor();
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Transfer completed').waitFor();
    expect(await balances()).toEqual(['500.00', '35000.00']);
    await press(page.locator('footer').getByRole('button', { name: 'Close' }));

    await open();
    await press(page.getByRole('radio', { name: 'From e-Wallet' }));
    await press(page.getByRole('button', { name: 'My account' }));
    await page.getByLabel('Transfer amount').waitFor();
    await press(page.getByRole('button', { name: 'Back' }));
    await press(page.getByRole('button', { name: 'My account' }));
    await press(page.getByRole('button', { name: /Maximum amount: \$50/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Transfer completed: $50').waitFor();
    expect(await balances()).toEqual(['550.00', '35000.00']);

    // The receipt is still loading when the user goes back.
    await page.route('**/assets/TransactionOverviewPage-*.js', () => undefined);
    await page.reload();
    await typeCode(page, '123456');
    await open();
    await press(page.getByRole('button', { name: 'My account' }));
    await amount.fill('50');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.waitForURL(/transaction-overview/, { waitUntil: 'commit' });
    await page.evaluate(() => history.back());
    await page.getByText('Transfer of 50 USD to account 500007: accepted').waitFor();
    await page.getByText('Transfer to:').waitFor();

    await page.unrouteAll();
    await press(page.getByRole('button', { name: 'My account' }));
    await amount.fill('20');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Transfer completed').waitFor();
    await page.goBack();
    await page.getByText('Transfer to:').waitFor();
  });
});
