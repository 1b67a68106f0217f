import type { Page } from 'playwright-core';
import { beforeEach, describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { alex, setHidden, signIn, typeCode } from './steps';

const form = `/trading-accounts/${alex.accountId}/deposits`;

describe('deposits whose payment page forbids frames and needs a cookie', () => {
  const person = usePerson();

  /** From the list of payment systems to the page that leads to the payment. */
  const order = async (amount: string): Promise<void> => {
    const { page } = person;
    await press(page.getByRole('tab', { name: 'E-wallets' }));
    await press(page.getByRole('button', { name: /^Skrill/ }).first());
    await page.getByLabel('Deposit amount').fill(amount);
    await press(page.getByRole('button', { name: 'Confirm' }));
  };
  const openPayment = async (name = 'Go to payment'): Promise<Page> => {
    const { context, page } = person;
    const [tab] = await Promise.all([context.waitForEvent('page'), press(page.getByRole('link', { name }))]);
    await setHidden(page, true);
    return tab;
  };
  const choose = async (tab: Page, outcome: string): Promise<void> => {
    await press(tab.getByRole('button', { name: outcome, exact: true }));
    await tab.getByText('return to the app').waitFor();
    await tab.close();
  };
  const comeBack = async (): Promise<void> => {
    await person.page.bringToFront();
    await setHidden(person.page, false);
  };

  beforeEach(async () => {
    const { page } = person;
    await signIn(page);
    await page.goto(form);
    await typeCode(page, '123456');
  });

  it('shows the result of a paid and of a cancelled one to users who return', async () => {
    const { page } = person;
    await order('20');
    await choose(await openPayment(), 'Pay');
    await comeBack();
    await page.getByText('Deposit completed').waitFor();
    await press(page.getByRole('button', { name: 'Close' }));

    await order('30');
    await choose(await openPayment(), 'Cancel');
    await comeBack();
    await page.getByRole('status').getByText('Cancelled').waitFor();
    // One press of Back leaves the result.
    await page.goBack();
    await page.getByRole('heading', { name: 'Deposit', exact: true }).waitFor();
  });

  it('can be opened again after its tab was closed and the app reloaded, and left with the back button', async () => {
    const { page } = person;
    await order('40');
    await (await openPayment()).close();
    await comeBack();
    await page.getByRole('heading', { name: 'Waiting for the result' }).waitFor();
    // Phones reload the app when it returns from the bank's.
    await page.reload();
    await typeCode(page, '123456');
    await (await openPayment('Open payment again')).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    await comeBack();
    await page.goBack();
    await expect.poll(() => page.getByLabel('Deposit amount').inputValue()).toBe('40');
    await expect.poll(() => page.getByRole('button', { name: 'Confirm' }).isEnabled()).toBe(true);
  });

  it('reports one that was paid after the session had ended, or after the app was closed', async () => {
    const { page, steer, openTab } = person;
    await order('20');
    const first = await openPayment();
    await steer('tokens/expire', { refresh: true });
    await comeBack();
    await page.getByRole('button', { name: 'Sign in' }).waitFor();
    await choose(first, 'Pay');
    await signIn(page);
    await press(page.getByRole('button', { name: /^Deposit of \*+ USD, .*: Paid/ }));
    await page.getByText('Deposit completed').waitFor();

    await page.goto(form);
    await typeCode(page, '123456');
    await order('30');
    const second = await openPayment();
    await page.close();
    await choose(second, 'Be declined');
    const app = await openTab();
    await typeCode(app, '123456');
    await app.getByText(/^Deposit of \*+ USD, .*: Rejected/).waitFor();
  });
});
