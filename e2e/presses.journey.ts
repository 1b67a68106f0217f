import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { middleOf, press, touch } from './press';
import { alex, signIn, typeCode } from './steps';

interface Books {
  readonly movements: readonly { readonly id: string; readonly accountAmount: string }[];
  readonly orders: readonly { readonly accountId: string; readonly lots: string }[];
}

/** Lots of the open trades, and amounts of the new payments. */
async function booksOf({ steer }: Person) {
  const { movements, orders } = (await steer('state')) as Books;
  return {
    trades: orders.filter(({ accountId }) => accountId === alex.accountId).map(({ lots }) => lots),
    payments: movements.filter(({ id }) => Number(id.slice(3)) > 100).map(({ accountAmount }) => accountAmount),
  };
}

const tab = (page: Page, name: string) => page.getByRole('link', { name, exact: true });
const buy = (page: Page) => page.getByRole('button', { name: /^Buy/ });
const confirmBuy = (page: Page) => page.getByRole('button', { name: /^Confirm Buy/ });

describe('a finger that is faster than the screen', () => {
  const person = usePerson({ reducedMotion: 'no-preference' });

  it('neither trades nor opens anything with a press that was meant for what a sheet covers', async () => {
    const { page } = person;
    await signIn(page);
    const profile = await middleOf(tab(page, 'Profile'));
    await press(page.getByText('EURUSD').first());
    await press(buy(page));
    await touch(page, profile);
    await press(confirmBuy(page));
    await page.getByText(/^Bought 0.01 EURUSD/).waitFor();
    // One more tap, while the sheet is closing.
    await touch(page, profile);
    expect((await booksOf(person)).trades).toEqual(['0.01']);

    await press(tab(page, 'Portfolio'));
    await press(page.locator('[data-symbol="EURUSD"]').getByRole('button').first());
    await press(page.getByRole('button', { name: /^Close trade/ }));
    await touch(page, profile);
    await page.getByRole('button', { name: 'Confirm' }).hover({ trial: true });
    expect((await booksOf(person)).trades).toEqual(['0.01']);
  });

  it('presses nothing that a strip has just moved', async () => {
    const { page, steer } = person;
    await signIn(page);
    const row = await page.getByRole('button', { name: /^EURUSD/ }).elementHandle();
    const pressed = page.evaluate(
      (row) =>
        new Promise((resolve) => {
          const look = () =>
            document.querySelector('[data-strip]:not([data-floating])') && resolve(row && getComputedStyle(row).pointerEvents);
          new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
        }),
      row,
    );
    await steer('accounts/1001', { readOnly: true });
    expect(await pressed).toBe('none');
    await press(page.getByRole('button', { name: /^EURUSD/ }));
    await page.waitForURL(/EURUSD$/);
  });

  it('keeps the button that closes a trade out of the place of "Confirm" until the page is gone', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(buy(page));
    await press(confirmBuy(page));
    await press(page.getByText(/^Bought 0.01 EURUSD/));
    await press(page.getByRole('switch', { name: 'Stop loss' }));
    const confirm = page.getByRole('button', { name: 'Confirm' });
    await confirm.waitFor();
    const close = await page.getByRole('button', { name: 'Close trade' }).elementHandle();
    const widths = page.evaluate(async (button) => {
      const seen = new Set<number>();
      for (; button?.isConnected; await new Promise(requestAnimationFrame)) seen.add(button.getBoundingClientRect().width);
      return seen.size;
    }, close);
    await press(confirm);
    expect(await widths).toBe(1);
  });

  it('opens one page with a double tap', async () => {
    const { page } = person;
    await signIn(page);
    await press(tab(page, 'Profile'));
    // An old withdrawal is where the button was.
    await press(page.getByRole('button', { name: 'Withdraw', exact: true }).first(), { times: 2 });
    await page.getByText('Withdraw to:').waitFor();
    await press(page.getByRole('button', { name: /First Bank/ }));
    await page.getByLabel('Withdraw amount').waitFor();
  });

  it.each([
    ['rests on the last digit until the page below is there', [900]],
    ['taps the last digit once too often', [80, 80]],
  ])('opens nothing behind the access code if it %s', async (_, touches) => {
    const { page } = person;
    await signIn(page);
    await page.reload();
    await typeCode(page, '12345');
    const key = await middleOf(page.getByRole('button', { name: '6', exact: true }));
    for (const hold of touches) await touch(page, key, hold);
    await page.getByRole('button', { name: /^EURUSD/ }).waitFor();
    expect(new URL(page.url()).pathname).toBe('/1001/markets');
  });
});

describe('a pending price', () => {
  const person = usePerson();

  it('belongs to the user while quotes arrive', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(buy(page));
    await press(page.getByRole('radio', { name: 'Pending' }));
    const price = page.getByLabel('When price is', { exact: true });
    await price.fill('1.05123');
    await price.press('ArrowLeft');
    await price.press('Backspace');
    await steer('price/EURUSD', { bid: '1.31' });
    await page
      .getByText(/^1\.31/)
      .first()
      .waitFor();
    await price.press('7');
    expect(await price.inputValue()).toBe('1.05173');
  });
});

describe('a phone on its side', () => {
  const person = usePerson({ viewport: { width: 667, height: 331 } });

  it('sets the code that was pressed, trades and withdraws', async () => {
    const { page } = person;
    await signIn(page);
    await page.setViewportSize({ width: 375, height: 667 });
    await page.reload();
    await typeCode(page, '123456');
    await press(page.getByText('EURUSD').first());
    await page.setViewportSize({ width: 667, height: 331 });
    await page.reload();
    await typeCode(page, '123456');

    await press(buy(page));
    await press(confirmBuy(page));
    await page.getByText(/^Bought 0.01 EURUSD/).waitFor();
    await press(tab(page, 'Portfolio'));
    await press(page.locator('[data-symbol="EURUSD"]').getByRole('button').first());
    await press(page.getByRole('button', { name: /^Close trade/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('No trades found for the selected account.').waitFor();

    await press(tab(page, 'Profile'));
    await press(page.getByRole('button', { name: 'Withdraw', exact: true }).first());
    await page.getByText('Withdraw to:').waitFor();
    await press(page.getByRole('button', { name: /First Bank/ }));
    await page.getByLabel('Withdraw amount').fill('30');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Withdraw overview').waitFor();
    expect(await booksOf(person)).toEqual({ trades: [], payments: ['-30.00'] });
  });
});
