import type { Page } from 'playwright-core';
import { beforeEach, describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { press, touch } from './press';
import { alex, signIn, typeCode } from './steps';

interface Books {
  readonly accounts: readonly { readonly id: string; readonly number: string; readonly balance: string }[];
  readonly movements: readonly { readonly id: string; readonly accountNumber: string; readonly type: number; readonly status: number }[];
}

const statuses = { unpaid: 0, paid: 2, rejected: 5, cancelled: 6 } as const;

/** The broker's own records. */
async function booksOf({ steer }: Person) {
  const { accounts, movements } = (await steer('state')) as Books;
  const account = accounts.find(({ id }) => id === alex.accountId);
  if (!account) throw new Error('The account is gone');
  const deposits = movements.filter(({ accountNumber, type }) => accountNumber === account.number && type === 0);
  return { balance: Number(account.balance), deposits };
}

const confirm = (page: Page) => page.getByRole('button', { name: 'Confirm' });
const payment = (page: Page) => page.frameLocator('iframe');

async function choose(page: Page, category: string, way: string): Promise<void> {
  await press(page.getByRole('tab', { name: category }));
  // The latest deposits below have the same names.
  await press(page.getByRole('button', { name: new RegExp(`^${way}`) }).first());
  await page.getByLabel('Deposit amount').waitFor();
}

/** Returns to the start of the deposit and compares the balance with the broker's. */
async function close(person: Person): Promise<void> {
  const { page } = person;
  await press(page.getByRole('button', { name: 'Close' }));
  await page.getByRole('heading', { name: 'Deposit', exact: true }).waitFor();
  const { balance } = await booksOf(person);
  await page.getByText(`$${balance.toLocaleString('en', { maximumFractionDigits: 2 })}`).waitFor();
}

describe('deposits', () => {
  const person = usePerson();

  beforeEach(async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await press(page.getByRole('button', { name: 'Show amounts' }));
    await press(page.getByRole('button', { name: 'Deposit', exact: true }).first());
    await page.getByRole('tab', { name: 'Bank card' }).waitFor();
  });

  it('deposits by each payment system and shows the result', async () => {
    const { page, steer } = person;
    const before = await booksOf(person);

    await choose(page, 'Bank card', 'Visa');
    await press(page.getByRole('button', { name: /^Currency/ }));
    await press(page.getByRole('option', { name: 'EUR' }));
    await page.getByLabel('Deposit amount').fill('6000');
    await press(page.getByRole('button', { name: 'Deposit amount can’t be more than $5,000' }));
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await press(confirm(page), { times: 2 });
    await payment(page).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    // Beside the column, where a press closes only sheets.
    await page.setViewportSize({ width: 1280, height: 812 });
    await page.waitForTimeout(500);
    await touch(page, { x: 100, y: 400 });
    await page.setViewportSize({ width: 375, height: 812 });
    await press(payment(page).getByRole('button', { name: 'Pay', exact: true }));
    await page.getByText('Deposit completed').waitFor();
    await close(person);

    await choose(page, 'Bank card', 'Card with documents');
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await press(confirm(page));
    await page.getByText('as soon as your documents are approved').waitFor();
    await press(page.getByRole('button', { name: 'Back' }));

    await choose(page, 'Bank card', 'Card with name check');
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await press(confirm(page));
    await page.getByText('contact support team').waitFor();
    await press(page.getByRole('button', { name: 'Close' }));
    await press(page.getByRole('button', { name: 'Back' }));

    await choose(page, 'Bank transfer', 'Local bank');
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await page.getByLabel('Billing Address Country').fill('Malaysia');
    await press(page.getByLabel(/^Bank/));
    // Enter ends the search and must not submit the form below.
    await page.getByRole('searchbox').fill('Second');
    await page.getByRole('searchbox').press('Enter');
    await press(page.getByRole('button', { name: 'Second Bank', exact: true }));
    await press(confirm(page));
    // Otherwise it would have arrived before a slow machine shows that it is on its way.
    await steer('settings', { speed: 1 });
    await press(payment(page).getByRole('button', { name: 'Pay, arrives later' }));
    await page.getByText('Deposit in progress').waitFor();
    await steer('settings', { speed: 20 });
    await steer(`movements/${(await booksOf(person)).deposits[0]?.id}`, { status: statuses.paid });
    await page.getByText('Deposit completed').waitFor();
    await close(person);

    await press(page.getByRole('tab', { name: 'Bank transfer' }));
    await press(page.getByRole('button', { name: /^Wire transfer/ }));
    await page.frameLocator('iframe').getByText('GB33BUKB20201555555555').waitFor();
    await press(page.getByRole('button', { name: 'Back' }));

    await choose(page, 'Bank card', 'Visa');
    await press(page.getByRole('button', { name: '$500', exact: true }));
    await press(confirm(page));
    await press(payment(page).getByRole('button', { name: 'Be declined' }));
    await page.getByText('Deposit rejected').waitFor();
    // One press of Back is enough, however many pages the payment service has shown.
    await page.goBack();
    await page.getByRole('heading', { name: 'Deposit', exact: true }).waitFor();

    await choose(page, 'Other', 'Voucher');
    await page.getByLabel('Deposit amount').fill('20');
    await press(confirm(page));
    await payment(page).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    await press(page.getByRole('button', { name: 'Close' }));
    // Nothing was paid: the form keeps its values.
    expect(await page.getByLabel('Deposit amount').inputValue()).toBe('20');
    await press(confirm(page));
    await press(payment(page).getByRole('button', { name: 'Cancel' }));
    await page.getByRole('status').getByText('Cancelled').waitFor();
    await close(person);

    const { balance, deposits } = await booksOf(person);
    expect(balance).toBe(before.balance + 400);
    const { unpaid, paid, rejected, cancelled } = statuses;
    expect(deposits.slice(0, -before.deposits.length).map(({ status }) => status)).toEqual([cancelled, unpaid, rejected, paid, paid]);
  });

  it('resumes the liveness check after a lost connection, and reports a failed one', async () => {
    const { page, steer } = person;
    await choose(page, 'Bank card', 'Card with selfie');
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await press(confirm(page));
    await payment(page).getByRole('button', { name: 'Passed', exact: true }).waitFor();
    await steer('hub/drop', { hub: 'deposit-stream' });
    await press(payment(page).getByRole('button', { name: 'Passed', exact: true }));
    await press(payment(page).getByRole('button', { name: 'Pay', exact: true }));
    await page.getByText('Deposit completed').waitFor();
    await close(person);

    const { balance } = await booksOf(person);
    await choose(page, 'Bank card', 'Card with selfie');
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await press(confirm(page));
    // By key, because the button is where the previous one was: such a quick tap would be ignored as a double tap.
    await payment(page).getByRole('button', { name: 'Not passed' }).press('Enter');
    await page.getByText('your last deposit verification failed').waitFor();
    expect((await booksOf(person)).balance).toBe(balance);
  });

  it('opens the payment page although another deposit was never answered, and the first response to this one was lost', async () => {
    const { page, steer } = person;
    const before = await booksOf(person);
    await choose(page, 'Bank card', 'Visa');
    await press(page.getByRole('button', { name: '$500', exact: true }));
    await steer('faults', { kind: 'http-hang', method: 'POST', path: 'payments/v2/deposit', times: 1 });
    await press(confirm(page));
    await press(page.getByRole('button', { name: 'Back' }));
    await choose(page, 'Other', 'Voucher');
    await page.getByLabel('Deposit amount').fill('20');
    await steer('faults', { kind: 'http-lost-reply', method: 'POST', path: 'payments/v2/deposit', times: 1 });
    await press(confirm(page));
    await press(payment(page).getByRole('button', { name: 'Pay', exact: true }));
    await page.getByText('Deposit completed').waitFor();
    const { balance, deposits } = await booksOf(person);
    expect([balance, deposits.length]).toEqual([before.balance + 20, before.deposits.length + 1]);
  });

  it('shows a payment that arrives after its page was closed or reloaded, and pays only once', async () => {
    const { page, steer } = person;
    const before = await booksOf(person);
    const pay = async (id: string | undefined) => steer(`movements/${id}`, { status: statuses.paid });
    const latest = async () => (await booksOf(person)).deposits[0]?.id;

    await choose(page, 'Other', 'Voucher');
    await page.getByLabel('Deposit amount').fill('30');
    await press(confirm(page));
    await payment(page).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    await press(page.getByRole('button', { name: 'Close' }));
    await page.getByLabel('Deposit amount').waitFor();
    await pay(await latest());
    await page.getByText('Deposit completed').waitFor();
    await close(person);

    await choose(page, 'Other', 'Voucher');
    await page.getByLabel('Deposit amount').fill('40');
    await press(confirm(page));
    await payment(page).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    await page.reload();
    await typeCode(page, '123456');
    await page.getByRole('textbox', { name: 'Deposit amount' }).waitFor();
    expect(await page.getByLabel('Deposit amount').inputValue()).toBe('40');
    await press(confirm(page));
    await payment(page).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    await pay(await latest());
    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('Deposit completed').waitFor();

    const { balance, deposits } = await booksOf(person);
    expect(balance).toBe(before.balance + 70);
    expect(deposits.slice(0, -before.deposits.length).map(({ status }) => status)).toEqual([statuses.paid, statuses.unpaid, statuses.paid]);
  });

  it('asks to confirm again when the amount to pay has changed', async () => {
    const { page, steer } = person;
    await choose(page, 'Bank card', 'Visa');
    await press(page.getByRole('button', { name: /^Currency/ }));
    await press(page.getByRole('option', { name: 'EUR' }));
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await page.getByText(/^1 USD = /).waitFor();
    await steer('price/EURUSD', { percent: 10 });
    await press(confirm(page));
    await page.getByText('The amount to pay has changed').waitFor();
    await press(confirm(page));
    await press(payment(page).getByRole('button', { name: 'Pay', exact: true }));
    await page.getByText('Deposit completed').waitFor();
  });

  it('survives payment pages that fail, or flood the app with messages and history entries', async () => {
    const { page, steer } = person;
    const error = page.getByText('An error occurred while working or loading the web page.');
    const retry = async (): Promise<void> => {
      await error.waitFor();
      await press(page.getByRole('button', { name: 'Please try again' }));
      await payment(page).getByRole('button', { name: 'Pay', exact: true }).waitFor();
    };
    const runInFrame = (script: string) => page.frames().at(-1)?.evaluate(script);

    await choose(page, 'Other', 'Voucher');
    await page.getByLabel('Deposit amount').fill('50');
    await steer('faults', { kind: 'http-status', path: '/pay/', status: 500, times: 1 });
    await press(confirm(page));
    await retry();
    await runInFrame("setInterval(() => { for (let i = 0; i < 1000; i++) parent.postMessage(i, '*') }, 10)");
    await retry();
    await runInFrame("for (let i = 0; i < 60; i++) history.pushState({}, '', '#' + i)");
    await error.waitFor();
    await press(page.getByRole('button', { name: 'Close' }));
    await page.getByLabel('Deposit amount').waitFor();
    await press(page.getByRole('button', { name: 'Back' }));
    await page.getByRole('heading', { name: 'Deposit', exact: true }).waitFor();
  });

  it('framed payment services of another origin have their own storage, may ask and copy, and the bar shows where they lead', async () => {
    const { page, context } = person;
    const report = `<script>parent.postMessage({ type: 'navigation', url: '${person.url}/' }, '*')</script>`;
    const show = (origin: string, body: string, headers = {}) =>
      context.route(`${origin}/**`, (route) => route.fulfill({ contentType: 'text/html', headers, body: body + report }));
    await show(
      'https://pay.example',
      `<a href='https://bank.example/'>To the bank</a><p><script>document.cookie; document.write(origin)</script></p>
      <button onclick="navigator.clipboard.writeText('7').then(() => confirm('Copied. Go on?') && this.append(' and go on'))">Copy</button>`,
    );
    await show('https://bank.example', "<a href='https://evil.example/'>The bank</a>");
    // Hides its origin, so that only its own report remains.
    await show('https://evil.example', '<p>Sign in</p>', { 'content-security-policy': 'sandbox allow-scripts' });
    await context.route('**/payments/v2/deposit', async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, json: { ...(await response.json()), url: 'https://pay.example/1', isFramed: true } });
    });
    await choose(page, 'E-wallets', 'Skrill');
    await page.getByLabel('Deposit amount').fill('50');
    await press(confirm(page));
    await payment(page).getByText('https://pay.example').waitFor();
    page.once('dialog', (question) => question.accept());
    await press(payment(page).getByRole('button', { name: 'Copy' }));
    await payment(page).getByRole('button', { name: 'Copy and go on' }).waitFor();
    await page.getByRole('banner').getByText('pay.example').waitFor();
    await press(payment(page).getByRole('link'));
    await page.getByRole('banner').getByText('bank.example').waitFor();
    await press(payment(page).getByRole('link'));
    await payment(page).getByText('Sign in').waitFor();
    await page
      .getByRole('banner')
      .getByText(/example|127/)
      .waitFor({ state: 'hidden' });
    await page.goBack();
    await page.getByLabel('Deposit amount').waitFor();
    expect(await page.locator('iframe').count()).toBe(0);
  });

  it('a link shows only sites of the broker', async () => {
    const { page, url } = person;
    await page.goto(`/browser/${encodeURIComponent(`${url}/site/terms-and-conditions`)}`);
    await page.frameLocator('iframe').getByText('Terms and conditions').waitFor();
    await page.goto(`/browser/${encodeURIComponent('https://example.com/')}`);
    await page.waitForURL(/\/access-code/);
  });
});
