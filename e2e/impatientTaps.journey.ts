import type { Locator, Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { photo } from './photo';
import { middleOf, press, touch } from './press';
import { addDemoAccount, signIn, typeCode } from './steps';

interface Books {
  readonly movements: readonly object[];
  readonly orders: readonly object[];
  readonly accounts: readonly object[];
  readonly clients: readonly { readonly documents: readonly object[] }[];
}

interface FormCase {
  /** Opens the form and fills it in; gives the button that sends it. */
  readonly open: (person: Person) => Promise<Locator>;
  /** The broker's records of the submitted forms. */
  readonly entries: (books: Books) => readonly object[];
  /** New entries of one confirmation. */
  readonly added?: number;
  /** On the page that follows. */
  readonly next: (page: Page) => Locator;
}

const confirm = (page: Page) => page.getByRole('button', { name: 'Confirm' });

async function openMoney(page: Page, name: string): Promise<void> {
  await press(page.getByRole('link', { name: 'Profile', exact: true }));
  await press(page.getByRole('button', { name, exact: true }));
}

const forms: Readonly<Record<string, FormCase>> = {
  withdrawal: {
    next: (page) => page.getByText('Withdraw overview'),
    open: async ({ page }) => {
      await openMoney(page, 'Withdraw');
      await press(page.getByRole('button', { name: /First Bank/ }));
      await page.getByLabel('Withdraw amount').fill('30');
      return confirm(page);
    },
    entries: ({ movements }) => movements,
  },
  transfer: {
    next: (page) => page.getByText('Transfer overview'),
    open: async ({ page }) => {
      await openMoney(page, 'Transfer');
      await press(page.getByRole('button', { name: 'My account' }));
      await page.getByLabel('Transfer amount').fill('20');
      return confirm(page);
    },
    entries: ({ movements }) => movements,
    added: 2,
  },
  deposit: {
    next: (page) => page.getByRole('link', { name: 'Go to payment' }),
    open: async ({ page }) => {
      await openMoney(page, 'Deposit');
      await press(page.getByRole('tab', { name: 'E-wallets' }));
      await press(page.getByRole('button', { name: /^Skrill/ }).first());
      await press(page.getByRole('button', { name: '$200', exact: true }));
      return confirm(page);
    },
    entries: ({ movements }) => movements,
  },
  order: {
    // The sheet is gone before the last tap, which reaches the page below.
    next: (page) => page.locator('body'),
    open: async ({ page }) => {
      await press(page.getByText('EURUSD').first());
      await press(page.getByRole('button', { name: /^Buy/ }));
      return page.getByRole('button', { name: /^Confirm Buy/ });
    },
    entries: ({ orders }) => orders,
  },
  account: {
    next: (page) => page.getByText('700101').first(),
    open: async ({ page }) => {
      await press(page.getByRole('link', { name: 'Profile', exact: true }));
      await addDemoAccount(page);
      return page.locator('li[aria-current=true]').getByRole('button', { name: 'Create' });
    },
    entries: ({ accounts }) => accounts,
  },
  document: {
    next: (page) => page.getByRole('heading', { name: 'We are reviewing your documents' }),
    open: async ({ page, steer }) => {
      await steer('clients/44444444-4444-4444-8444-444444444444', { bankCardStatus: 0 });
      await page.goto('/trading-accounts/user-verify/payment');
      await typeCode(page, '123456');
      for (const side of ['front side', 'back side']) {
        await press(page.getByRole('button', { name: side, exact: true }));
        const chooser = page.waitForEvent('filechooser');
        await press(page.getByRole('button', { name: 'Upload from Gallery' }));
        await (await chooser).setFiles(await photo(page));
        await page.getByRole('button', { name: `Delete: ${side}` }).waitFor();
      }
      await press(page.getByRole('button', { name: 'Continue' }));
      await page.getByLabel('Bank name').fill('First Bank');
      await page.getByLabel('Bank account number').fill('GB33BUKB');
      await page.getByLabel('BIC/SWIFT code').fill('FIRSTGB2');
      await press(confirm(page));
      await page.getByLabel('Enter bank address').fill('1 Example Street');
      await press(confirm(page));
      await page.getByLabel('Enter city').fill('London');
      return confirm(page);
    },
    entries: ({ clients }) => clients.flatMap(({ documents }) => documents),
  },
};

/** Milliseconds between the taps: an unintended double tap, then an impatient one. */
const pauses = [120, 900];

describe('an impatient finger on a slow phone', () => {
  const person = usePerson();
  const booksOf = async () => (await person.steer('state')) as Books;

  it.each(Object.entries(forms))('sends one %s', async (_, { open, entries, added = 1, next }) => {
    const { context, page } = person;
    await signIn(page, { email: 'lena@example.com', password: 'Secret123' });
    const button = await open(person);
    await expect.poll(() => button.isEnabled()).toBe(true);
    await button.hover({ trial: true });
    const before = entries(await booksOf()).length;
    const point = await middleOf(button);
    const phone = await context.newCDPSession(page);
    await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    // The code of the page that follows takes its time.
    await page.route('**/assets/*.js', async (route) => {
      await page.waitForTimeout(1500);
      await route.continue();
    });
    for (const pause of [0, ...pauses]) {
      await page.waitForTimeout(pause);
      await touch(page, point);
    }
    await next(page).waitFor();
    // Files that nobody waits for may still be on their way.
    await page.unrouteAll({ behavior: 'ignoreErrors' });
    expect(entries(await booksOf())).toHaveLength(before + added);
  });
});
