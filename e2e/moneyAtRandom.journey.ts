import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { signIn } from './steps';

interface Books {
  readonly accounts: readonly { readonly number: string; readonly balance: string }[];
  readonly clients: readonly { readonly email: string; readonly wallet: string }[];
  readonly movements: readonly object[];
}

const lena = { email: 'lena@example.com', password: 'Secret123' };
const dollars = '500004';
const cents = '500007';
type Account = typeof dollars | typeof cents;
type Purse = Account | 'wallet';
type Fault = Readonly<Record<string, string | number>> | undefined;

/** Pseudo-random numbers from 0 to 1, the same in every run. */
function numbersFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
}

const seed = 66;
const rounds = 6;
const next = numbersFrom(seed);
const oneOf = <T>(...choices: readonly [T, ...T[]]): T => choices[Math.floor(next() * choices.length)] ?? choices[0];

/** Failures of the broker during a money movement. */
const lostAnswer: Fault = { kind: 'http-lost-reply', method: 'POST', path: '/api/payments/', times: 1 };
const refusal: Fault = { kind: 'http-status', method: 'POST', path: '/api/payments/', status: 500, times: 1 };
const slowness: Fault = { kind: 'http-delay', path: '/api/payments/', ms: 150, seconds: 3 };
const noHistory: Fault = { kind: 'http-status', path: 'transactions-history', status: 503, times: 1 };

/** Amounts in hundredths, so that sums are exact. */
async function readBooks({ steer }: Person) {
  const { accounts, clients, movements } = (await steer('state')) as Books;
  const hundredths = (amount: string | undefined): number => Math.round(Number(amount) * 100);
  const balanceOf = (wanted: string) => hundredths(accounts.find(({ number }) => number === wanted)?.balance);
  return {
    [dollars]: balanceOf(dollars),
    [cents]: balanceOf(cents),
    wallet: hundredths(clients.find(({ email }) => email === lena.email)?.wallet),
    records: movements.length,
  };
}

const inPurse = (purse: Purse, usd: number): number => Math.round(usd * (purse === cents ? 10_000 : 100));

function shown(purse: Purse, hundredths: number): string {
  const digits = hundredths % 100 === 0 ? 0 : 2;
  const amount = (hundredths / 100).toLocaleString('en-GB', { minimumFractionDigits: digits, maximumFractionDigits: digits });
  return `${purse === cents ? '¢' : '$'}${amount}`;
}

async function choose(page: Page, number: string): Promise<void> {
  const row = page.getByRole('button', { name: /Account 50000\d/ }).first();
  if ((await row.textContent())?.includes(number)) return;
  await row.click();
  await page.getByRole('radio', { name: new RegExp(number) }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click();
  await page.getByRole('button', { name: new RegExp(`Account ${number}`) }).waitFor();
}

/** Confirms, again after a refusal, and waits for the result. */
async function confirm(page: Page, end: string | RegExp, isRefused: boolean): Promise<void> {
  await page.getByRole('button', { name: 'Confirm' }).click();
  if (isRefused) {
    await page.getByText('Unexpected error').waitFor();
    await page.getByRole('button', { name: 'Confirm' }).click();
  }
  await page.getByText(end).first().waitFor();
}

/** Goes back to the list of accounts, page by page. */
async function goHome(page: Page): Promise<void> {
  for (let url = page.url(); !url.endsWith('/trading-accounts'); url = page.url()) {
    // By key: a tap right after the last one would be ignored as a double tap.
    await page
      .locator('#root')
      .getByRole('button', { name: /^(Close|Back)$/ })
      .first()
      .press('Enter');
    // The previous page may have handled the key: press it again.
    await page.waitForURL(({ href }) => href !== url, { timeout: 2000 }).catch(() => undefined);
  }
}

describe('random money movements', () => {
  const person = usePerson();

  it('deposits, withdrawals and transfers always match the books of the broker', async () => {
    const { page, steer } = person;
    await signIn(page, lena);
    await page.getByRole('link', { name: 'Profile', exact: true }).click();
    await page.getByRole('button', { name: 'Overall accounts balance' }).click();
    // Toasts cover the page for a while; let taps pass through them instead of waiting.
    await page.addStyleTag({ content: '[popover][role=status] * { pointer-events: none !important }' });
    const expected = await readBooks(person);

    for (let round = 0; round < rounds; round++) {
      const kind = (['Deposit', 'Withdraw', 'Transfer'] as const)[round % 3] ?? 'Deposit';
      // Transfers between accounts are in whole units only.
      const usd = 10 + Math.floor(next() * 15) + (kind === 'Transfer' ? 0 : oneOf(0, 0.1, 0.37, 0.99));
      const isEnough = kind === 'Deposit' || expected[cents] >= inPurse(cents, usd);
      const account = isEnough ? oneOf<Account>(dollars, cents) : dollars;
      const fault =
        kind === 'Deposit'
          ? oneOf<Fault>(undefined, slowness, noHistory)
          : oneOf<Fault>(undefined, lostAnswer, refusal, slowness, noHistory);
      const isRefused = fault === refusal;
      await page.getByRole('button', { name: kind, exact: true }).first().click();

      if (kind === 'Deposit') {
        await choose(page, account);
        await page.getByRole('tab', { name: 'E-wallets' }).click();
        await page
          .getByRole('button', { name: /^Skrill/ })
          .first()
          .click();
        await page.getByLabel('Deposit amount').fill(String(usd));
        if (fault) await steer('faults', fault);
        await page.getByRole('button', { name: 'Confirm' }).click();
        await page.frameLocator('iframe').getByRole('button', { name: 'Pay', exact: true }).click();
        await page.getByText('Deposit completed').waitFor();
        expected[account] += inPurse(account, usd);
        expected.records += 1;
      } else if (kind === 'Withdraw') {
        await choose(page, account);
        await page.getByRole('button', { name: /First Bank/ }).click();
        await page.getByLabel('Withdraw amount').fill(String(inPurse(account, usd) / 100));
        await page.getByText('You withdraw:').waitFor();
        if (fault) await steer('faults', fault);
        await confirm(page, 'Withdraw overview', isRefused);
        expected[account] -= inPurse(account, usd);
        expected.records += 1;
      } else {
        const from: Purse = expected.wallet >= 3000 ? oneOf<Purse>('wallet', account) : account;
        const to = from === dollars ? cents : dollars;
        if (from === 'wallet') await page.getByRole('radio', { name: 'From e-Wallet' }).check();
        else await choose(page, from);
        await page.getByRole('button', { name: 'My account' }).click();
        await page.getByLabel('Transfer amount').fill(String(inPurse(from, usd) / 100));
        if (fault) await steer('faults', fault);
        await confirm(page, from === 'wallet' ? 'Transfer completed:' : 'Transfer overview', isRefused);
        expected[from] -= inPurse(from, usd);
        expected[to] += inPurse(to, usd);
        expected.records += from === 'wallet' ? 1 : 2;
      }

      const told = `round ${round} of seed ${seed}: ${kind} ${usd} USD, ${account}, ${fault?.kind}`;
      await expect.poll(() => readBooks(person), { message: told }).toEqual(expected);
      await steer('faults', undefined, 'DELETE');
      await goHome(page);
      for (const purse of [dollars, cents, 'wallet'] as const) {
        const place = purse === 'wallet' ? page.getByRole('button', { name: /^E-wallet/ }) : page.locator('li').filter({ hasText: purse });
        await place.getByText(shown(purse, expected[purse]), { exact: true }).first().waitFor();
      }
    }
  });
});
