import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { coveredControls } from './coveredControls';
import { press } from './press';
import { signIn } from './steps';

/** Path, and a text that appears once the page has loaded. */
const signedOut = [
  ['/start', 'Get started'],
  ['/login', 'Forgot password?'],
  ['/reset-password/phone', 'Send code'],
  ['/registration', 'Terms & Conditions'],
  ['/registration_legacy', 'Have a referral code?'],
] as const;

/** The third entry is a button that opens a sheet. */
const signedIn = [
  ['/1001/markets', 'EURUSD', /^ECN/],
  ['/1001/markets', 'EURUSD', /^Notifications/],
  ['/1001/markets/EURUSD', 'Buy', /^Buy/],
  ['/1001/markets/EURUSD', 'Buy', 'Full screen'],
  ['/1001/portfolio', 'No trades found for the selected account.'],
  ['/1001/portfolio?portfolio-page-type=history', 'GBPUSD'],
  ['/1001/portfolio/history/900001', 'Trade ID'],
  ['/1001/portfolio/history/900001/share-trade/EURUSD', 'Alex Morgan'],
  ['/2001/portfolio/900059/edit', 'Cancel order', 'Cancel order'],
  ['/9999/portfolio', 'Choose another account', 'Choose another account'],
  ['/trading-accounts', 'Get Your Interest'],
  ['/trading-accounts/1001/details', 'Launch trading app'],
  ['/trading-accounts/demo/new-account', 'Trade lot size'],
  ['/trading-accounts/real-account', 'Next'],
  ['/trading-accounts/user-verify/kyc', 'Passport'],
  ['/trading-accounts/user-verify/payment', 'Fill in later'],
  ['/trading-accounts/1001/deposits', 'Card with selfie'],
  ['/trading-accounts/1001/deposits/1/new', 'First Bank', /^Bank/],
  ['/trading-accounts/1001/withdraws', 'Skrill'],
  ['/trading-accounts/1001/transfers', 'My account'],
  ['/trading-accounts/new-transfer', 'Transfer amount'],
  ['/trading-accounts/1001/history-activities', 'Rejected', /^\w+, \d{4}/],
  ['/insights', 'Gold holds near its high'],
  ['/interest', 'Total Interest Paid:'],
  ['/profile-details', 'Log out'],
  ['/profile-details/delete', 'Delete My Account'],
  ['/access-code-confirmation', 'Enter your previous code'],
  ['/change-password/phone', 'Send code'],
] as const;

/** A small phone, a large one on its side, and a small one on its side. */
const screens = [
  { width: 320, height: 568 },
  { width: 812, height: 375 },
  { width: 568, height: 320 },
] as const;

describe('on any screen', () => {
  const person = usePerson();

  it('every control of every page and sheet can be pressed, also while a message is shown', async () => {
    const { page, steer } = person;
    const look = async (name: string): Promise<void> => {
      for (const screen of screens) {
        await page.setViewportSize(screen);
        // What a strip has moved takes no press for a moment.
        await expect
          .poll(() => coveredControls(page), { message: `${name}, ${screen.width} × ${screen.height}`, timeout: 10_000 })
          .toEqual([]);
      }
    };
    const lookTwice = async (name: string): Promise<void> => {
      await look(name);
      await steer('accounts/1001', { readOnly: true });
      // Its time stops while it has the focus.
      const close = page.locator('[data-toast]').getByRole('button', { name: 'Close' });
      await close.focus();
      await look(`${name}, with a message`);
      await steer('accounts/1001', { readOnly: false });
      await close.press('Enter');
    };

    for (const [path, text] of signedOut) {
      await page.goto(path);
      await page.getByText(text).locator('visible=true').first().waitFor();
      await look(path);
    }
    await signIn(page);
    for (const [path, text, opener] of signedIn) {
      await page.evaluate((next) => history.pushState({}, '', next), path);
      await page.getByText(text).locator('visible=true').first().waitFor();
      await lookTwice(path);
      if (opener === undefined) continue;
      await press(page.getByRole('button', { name: opener }).first());
      // A sheet that is still opening takes no presses.
      await page.getByRole('dialog').getByRole('button').last().hover({ trial: true });
      await lookTwice(`${path}, ${opener}`);
      await page.keyboard.press('Escape');
      await page.getByRole('dialog').waitFor({ state: 'detached' });
    }
  });
});
