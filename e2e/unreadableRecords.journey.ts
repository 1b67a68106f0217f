import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

interface Books {
  readonly orders: readonly { readonly id: number; readonly symbol: string; readonly stopLoss: string }[];
}

describe('a broker that sends unreadable records', () => {
  const person = usePerson();
  /** Changes the record with this value in a field; without `fields` it is not listed. */
  const change = (key: string, of: string | number, fields?: object) =>
    person.steer('faults', { kind: 'record', key, of: String(of), ...(fields ? { fields: JSON.stringify(fields) } : { copies: 0 }) });
  const orders = async () => ((await person.steer('state')) as Books).orders;
  const tab = (name: string) => press(person.page.getByRole('link', { name, exact: true }));

  it('shows, changes and closes all other trades, and says what is missing', async () => {
    const { page } = person;
    await signIn(page);
    for (const name of ['EURUSD', 'GBPUSD']) {
      await press(page.getByRole('button', { name: new RegExp(`^${name}`) }));
      await press(page.getByRole('button', { name: /^Buy/ }));
      await press(page.getByRole('button', { name: /^Confirm Buy/ }));
      await page.getByText(new RegExp(`^Bought .* ${name}`)).waitFor();
      await press(page.getByRole('button', { name: 'Back' }));
    }
    const hidden = (await orders()).find(({ symbol }) => symbol === 'GBPUSD');
    await change('Id', hidden?.id ?? 0, { Type: 99 });
    await change('symbolName', 'EURUSD');
    await change('symbolName', 'AUDUSD', { id: null });
    await change('symbolName', 'USDJPY', { swapLong: null, contractSize: null });
    // A link to the hidden trade must not lead to those that are closed.
    await page.goto(`/1001/portfolio/${hidden?.id}/edit`);
    await typeCode(page, '123456');
    await page.getByText('Some trades or orders are missing here').first().waitFor();

    await tab('Trading');
    await press(page.getByRole('button', { name: /^USDJPY/ }));
    await page.getByText("You can't open trades in this instrument right now").waitFor();
    await page.getByText('Some trades or orders are missing here').waitFor();
    expect(await page.getByRole('button', { name: /^Buy/ }).count()).toBe(0);
    await press(page.getByRole('button', { name: 'Back' }));

    await tab('Portfolio');
    await page.getByText('Some trades or orders are missing here').first().waitFor();
    await press(page.locator('[data-symbol="EURUSD"] button').first());
    await press(page.locator('[data-symbol="EURUSD"] button').nth(1));
    await press(page.getByRole('switch', { name: 'Stop loss' }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Order modified').waitFor();
    const changed = (await orders()).find(({ symbol }) => symbol === 'EURUSD');
    expect(Number(changed?.stopLoss)).toBeGreaterThan(0);
    await press(page.getByRole('button', { name: /^Close trade EURUSD/ }));
    await press(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }));
    await page.getByText('Trade closed').waitFor();
    expect(await page.getByText('No trades found').count()).toBe(0);

    await person.steer('faults', undefined, 'DELETE');
    await page.locator('[data-symbol="GBPUSD"]').waitFor();
    await page.getByText('Some trades or orders are missing here').first().waitFor({ state: 'detached' });

    // Its page must not say that it is closed.
    await press(page.locator('[data-symbol="GBPUSD"] button').first());
    await press(page.locator('[data-symbol="GBPUSD"] button').nth(1));
    await page.getByRole('button', { name: 'Close trade' }).waitFor();
    await change('Id', hidden?.id ?? 0, { Type: 99 });
    await page.getByText('Live update is not working').waitFor();
    expect(await page.getByText('Trade closed').count()).toBe(0);

    await change('id', 1001, { currency: null });
    await page.goto('/trading-accounts/1001/deposits');
    await typeCode(page, '123456');
    await page.getByText('This account is not available').waitFor();
  });
});
