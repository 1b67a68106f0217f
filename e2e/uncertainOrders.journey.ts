import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { press } from './press';
import { alex, signIn, typeCode } from './steps';

const confirm = (page: Page) => page.getByRole('button', { name: /^Confirm Buy/ });

async function tradesOf({ steer }: Person): Promise<number> {
  const { orders } = (await steer('state')) as { orders: readonly { accountId: string }[] };
  return orders.filter(({ accountId }) => accountId === alex.accountId).length;
}

async function openSheet(page: Page): Promise<void> {
  await signIn(page);
  await press(page.getByText('EURUSD').first());
  await press(page.getByRole('button', { name: /^Buy/ }));
}

describe('an order whose outcome is uncertain', () => {
  const person = usePerson();

  it('is found if the broker answers with an error after it was executed', async () => {
    const { page, steer } = person;
    await openSheet(page);
    await steer('faults', { kind: 'hub-error', target: 'PlaceOrder', times: 1 });
    await press(confirm(page));
    await page.getByText(/^Bought 0.01 EURUSD/).waitFor();
    expect(await tradesOf(person)).toBe(1);
  });

  it('is not sent in a dead zone, also not when reception returns', async () => {
    const { page, steer } = person;
    await openSheet(page);
    await confirm(page).waitFor();
    const { id } = (await steer('faults', { kind: 'hub-hold', seconds: 600 })) as { readonly id: string };
    // The last message is six seconds old.
    await page.clock.setSystemTime((await page.evaluate(() => Date.now())) + 6000);
    await press(confirm(page));
    await page.getByText('your request was not sent. Nothing was changed.').waitFor();
    await steer(`faults/${id}`, undefined, 'DELETE');
    await press(confirm(page));
    await page.getByText(/^Bought 0.01 EURUSD/).waitFor();
    expect(await tradesOf(person)).toBe(1);
  });

  it('is not reported as closed because the list of the trading server is incomplete', async () => {
    const { page, steer } = person;
    await openSheet(page);
    await press(confirm(page));
    await press(page.getByText(/^Bought/));
    await page.getByText('Trade ID', { exact: true }).waitFor();
    const missTrade = async (): Promise<void> => {
      const { id } = (await steer('faults', { kind: 'orders-missing', seconds: 600, times: 3 })) as { readonly id: string };
      await expect.poll(async () => JSON.stringify(await steer('faults')), { message: 'the app gets empty lists' }).not.toContain(id);
    };
    await missTrade();
    await page.reload();
    await Promise.all([missTrade(), typeCode(page, '123456')]);
    await press(page.getByRole('button', { name: 'Close trade' }));
    await press(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }));
    await page.getByText('Trade closed').waitFor();
    expect(await tradesOf(person)).toBe(0);
  });
});
