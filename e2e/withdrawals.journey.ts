import type { Locator, Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press, touch } from './press';
import { signIn, typeCode } from './steps';

interface Books {
  readonly accounts: readonly { readonly id: string; readonly balance: string }[];
  readonly movements: readonly { readonly id: string; readonly accountAmount: string }[];
}

async function openWithdrawals(page: Page): Promise<void> {
  await press(page.getByRole('link', { name: 'Profile', exact: true }));
  await press(page.getByRole('button', { name: 'Withdraw', exact: true }));
  await page.getByText('Withdraw to:').waitFor();
}

describe('withdrawals', () => {
  const person = usePerson();
  const books = async () => (await person.steer('state')) as Books;
  const withdrawals = async () => (await books()).movements.filter(({ id }) => Number(id.slice(3)) > 100).map((each) => each.accountAmount);

  it('shows the limits, submits once for several taps, and follows the status', async () => {
    const { page } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /First Bank/ }));
    const amount = page.getByLabel('Withdraw amount');
    await amount.fill('3000');
    await press(page.getByRole('button', { name: /maximum amount you can withdraw from this account is 2,500 USD/ }));
    expect(await amount.inputValue()).toBe('2,500');
    // The space above an open keyboard: the amount to receive must stay visible.
    await page.setViewportSize({ width: 375, height: 420 });
    await amount.fill('125.5');
    const confirm = page.getByRole('button', { name: 'Confirm' });
    const topOf = async (place: Locator) => (await place.boundingBox())?.y ?? Infinity;
    await expect
      .poll(async () => (await topOf(confirm)) - (await topOf(page.getByText('You withdraw:', { exact: true }))))
      .toBeGreaterThan(50);
    await amount.press('Enter');
    await press(confirm, { times: 2 });
    await page.getByText('Withdrawal completed').waitFor();
    expect(await withdrawals()).toEqual(['-125.50']);
    await press(page.locator('footer').getByRole('button', { name: 'Close' }));
    await page.getByText('Withdraw to:').waitFor();
  });

  it('pays once and shows the receipt when "Confirm" is tapped three times while the next page loads slowly', async () => {
    const { page } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /First Bank/ }));
    await page.getByLabel('Withdraw amount').fill('30');
    let load = (): void => undefined;
    const isLoaded = new Promise<void>((resolve) => {
      load = resolve;
    });
    await page.route('**/assets/TransactionOverviewPage-*.js', async (route) => {
      await isLoaded;
      await route.continue();
    });
    const confirm = page.getByRole('button', { name: 'Confirm' });
    const { x, y } = (await confirm.boundingBox()) ?? { x: 0, y: 0 };
    const tap = (hold?: number) => touch(page, { x: x + 40, y: y + 20 }, hold);
    await tap();
    await expect.poll(withdrawals).toEqual(['-30.00']);
    await tap();
    // "Close" of the receipt may appear under the finger.
    const last = tap(700);
    load();
    await last;
    await page.getByText('Withdrawal completed').waitFor();
    expect(await withdrawals()).toEqual(['-30.00']);
  });

  it('finds the withdrawal after an unreadable and a lost response, and sends no second one', async () => {
    const { page, steer } = person;
    const receiptCode = '**/assets/TransactionOverviewPage-*.js';
    await page.route(receiptCode, (route) => route.abort());
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    await page.getByLabel('Withdraw amount').fill('40');
    await page.route('**/v1/withdrawal', async (route) => route.fulfill({ response: await route.fetch(), body: '{}' }), { times: 1 });
    const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
    await press(confirm);
    await page.getByText('the broker has not confirmed it').waitFor();
    await steer('faults', { kind: 'http-lost-reply', method: 'POST', path: 'v1/withdrawal', times: 1 });
    await press(confirm);
    await page.getByText('The result of your payment will appear here').waitFor();
    expect(await withdrawals()).toEqual(['-40.00']);
    await page.unroute(receiptCode);
    await press(page.getByRole('button', { name: 'Please try again' }));
    await page.getByText('Withdraw overview').waitFor();
  });

  it('says at once that the broker is down, and pays once although a gateway has said so in its place', async () => {
    const { page, steer } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    await page.getByLabel('Withdraw amount').fill('40');
    const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
    const body = JSON.stringify({ traceId: 'gateway-1' });
    await steer('faults', { kind: 'http-gateway', method: 'POST', path: 'v1/withdrawal', status: 503, body, ms: 0, times: 1 });
    await press(confirm);
    await page.getByText('Service currently unavailable').waitFor();
    await expect.poll(withdrawals).toEqual(['-40.00']);
    await press(confirm);
    await page.getByText('Withdraw overview').waitFor();
    expect(await withdrawals()).toEqual(['-40.00']);
  });

  it('pays once after a lost response and a reload although the broker would execute each repetition', async () => {
    const { page, steer } = person;
    await steer('config', { idempotent_payments: false });
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    const amount = page.getByLabel('Withdraw amount');
    const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
    await amount.fill('40');
    await steer('faults', { kind: 'http-lost-reply', method: 'POST', path: 'v1/withdrawal', times: 1 });
    await press(confirm);
    await page.getByText('Withdrawal of 40 USD to Skrill: the broker has not confirmed it').waitFor();
    // For an impatient finger.
    await expect.poll(() => amount.inputValue()).toBe('');
    await amount.fill('50');
    // Executed, but not answered before the reload.
    await page.route('**/v1/withdrawal', async (route) => void (await route.fetch()), { times: 1 });
    await press(confirm);
    await expect.poll(withdrawals).toEqual(['-50.00', '-40.00']);
    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('Withdrawal of 50 USD to Skrill: the broker has not confirmed it').waitFor();
    expect(await withdrawals()).toEqual(['-50.00', '-40.00']);
  });

  it('explains what is missing before the first withdrawal', async () => {
    const { page, steer } = person;
    const client = 'clients/11111111-1111-4111-8111-111111111111';
    await steer(client, { statusNumber: 3 });
    await signIn(page);
    await openWithdrawals(page);
    await page.getByRole('heading', { name: 'Verify your account' }).waitFor();
    await steer(client, { statusNumber: 2 });
    await press(page.getByRole('button', { name: 'Back' }));
    await press(page.getByRole('button', { name: 'Refresh' }));
    await openWithdrawals(page);
    await page.getByRole('button', { name: /First Bank/ }).waitFor();
  });

  it('keeps the destination and the amount during a reload, unless they were confirmed', async () => {
    const { page, steer } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    const amount = page.getByLabel('Withdraw amount');
    await amount.fill('77');
    const reload = async () => {
      await page.reload();
      await typeCode(page, '123456');
      await page.getByRole('heading', { name: 'Skrill' }).waitFor();
    };
    await reload();
    await expect.poll(() => amount.inputValue()).toBe('77');
    await steer('faults', { kind: 'http-hang', method: 'POST', path: 'v1/withdrawal', times: 1 });
    await press(page.getByRole('button', { name: 'Confirm' }));
    await expect.poll(() => steer('faults')).toEqual([]);
    await reload();
    await page.getByText('Withdrawal of 77 USD to Skrill: accepted').waitFor();
    expect([await amount.inputValue(), await withdrawals()]).toEqual(['', ['-77.00']]);

    // Typed again, and the payment is accepted before the form is back.
    await amount.fill('78');
    await steer('faults', { kind: 'http-gateway', method: 'POST', path: 'v1/withdrawal', status: 504 });
    await Promise.all([page.waitForRequest('**/v1/withdrawal'), press(page.getByRole('button', { name: 'Confirm' }))]);
    await page.getByRole('button', { name: 'Back' }).press('Enter');
    await press(page.getByRole('button', { name: /Skrill/ }).first());
    await amount.fill('78');
    await page.reload();
    await steer('faults', undefined, 'DELETE');
    await steer('faults', { kind: 'http-delay', method: 'GET', path: 'withdraw', ms: 1500 });
    await typeCode(page, '123456');
    await page.getByText('Withdrawal of 78 USD to Skrill: accepted').waitFor();
    await amount.waitFor();
    expect(await amount.inputValue()).toBe('');
  });

  it.each([
    ['12', ''],
    ['1', ''],
    ['', ''],
    ['13', '1,350'],
  ])('a form in which "%s" stands when a slow payment of 12 is accepted has "%s" after typing on and a reload', async (typed, left) => {
    const { page, steer } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    const amount = page.getByLabel('Withdraw amount');
    await amount.fill('12');
    await steer('faults', { kind: 'http-gateway', method: 'POST', path: 'v1/withdrawal', status: 504 });
    await Promise.all([page.waitForRequest('**/v1/withdrawal'), press(page.getByRole('button', { name: 'Confirm' }))]);
    await page.getByRole('button', { name: 'Back' }).press('Enter');
    await press(page.getByRole('button', { name: /Skrill/ }));
    await amount.fill(typed);
    await steer('faults', undefined, 'DELETE');
    await page.getByText('Withdrawal of 12 USD to Skrill: accepted').waitFor();
    await page.keyboard.type('50');
    expect(await amount.inputValue()).toBe(left);
    await page.reload();
    await typeCode(page, '123456');
    await amount.waitFor();
    expect([await amount.inputValue(), await withdrawals()]).toEqual([left, ['-12.00']]);
  });

  it('tells the outcome of a withdrawal although the session ended meanwhile and the page was reloaded', async () => {
    const { page, steer } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    await page.getByLabel('Withdraw amount').fill('77');
    await steer('faults', { kind: 'http-gateway', method: 'POST', path: 'v1/withdrawal', status: 504 });
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('still being processed').waitFor();
    await steer('tokens/expire', { refresh: true });
    await steer('faults', undefined, 'DELETE');
    await page.getByRole('button', { name: 'Sign in' }).waitFor();
    await page.reload();
    await signIn(page);
    await page.getByText('Withdrawal of 77 USD to Skrill: accepted').waitFor();
    expect(await withdrawals()).toEqual(['-77.00']);
  });

  it('tells users who close a receipt that has not loaded that the withdrawal was accepted', async () => {
    const { page, steer } = person;
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: /Skrill/ }));
    await page.getByLabel('Withdraw amount').fill('77');
    await steer('faults', { kind: 'http-status', path: 'transactions-history', status: 500 });
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('The result of your payment will appear here').waitFor();
    await press(page.locator('footer').getByRole('button', { name: 'Close' }));
    await page.getByText('Withdrawal of 77 USD to Skrill: accepted').waitFor();
  });

  it('keeps another account together with its amount during a reload, and returns to the one that has paid', async () => {
    const { page } = person;
    await signIn(page, { email: 'lena@example.com', password: 'Secret123' });
    await openWithdrawals(page);
    const destination = page.getByRole('button', { name: /First Bank/ });
    await press(destination);
    const amount = page.getByLabel('Withdraw amount');
    await amount.fill('50');
    await press(page.getByRole('button', { name: 'ECN Trading Account 500004' }));
    await press(page.getByRole('radio', { name: /500007/ }));
    await press(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }));
    // 50 dollars are not 50 cents.
    await expect.poll(() => amount.inputValue()).toBe('');
    await amount.fill('2000');
    await page.reload();
    await typeCode(page, '123456');
    await page.getByRole('button', { name: 'Cent Account 500007' }).waitFor();
    await expect.poll(() => amount.inputValue()).toBe('2,000');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('−2,000 CENT').waitFor();
    await press(page.locator('footer').getByRole('button', { name: 'Close' }));
    await page.getByText('Withdraw to:').waitFor();
    await page.getByRole('button', { name: 'Cent Account 500007' }).waitFor();
    expect(await withdrawals()).toEqual(['-2000.00']);
  });

  it('adds payment details where there are none, or goes back with one press of the phone’s own button', async () => {
    const { page, steer } = person;
    await steer('clients/11111111-1111-4111-8111-111111111111', { bankCardStatus: 0 });
    await signIn(page);
    await openWithdrawals(page);
    await press(page.getByRole('button', { name: 'Add payment details' }));
    await page.getByText('Upload an image of your bank card').waitFor();
    await page.goBack();
    await page.getByRole('heading', { name: 'Add payment details' }).waitFor();
  });
});
