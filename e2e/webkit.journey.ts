import { join } from 'node:path';
import { describe, it } from 'vitest';
import { steerSandbox } from './steerSandbox';
import { alex } from './steps';
import type { WebKitPage } from './webkit/page';
import { useWebKit } from './webkit/useWebKit';

async function typeCode(page: WebKitPage): Promise<void> {
  for (const digit of '123456') await page.press(digit);
}

/** What differs from Chromium in the engine of all browsers on iPhones. */
describe.runIf(process.env.WEBKIT_JOURNEYS)('WebKit', () => {
  const person = useWebKit();

  const signIn = async (email = alex.email): Promise<void> => {
    const { page, url } = person;
    await page.goto(`${url}/login?login-type=email`);
    await page.type('Your Email', email);
    await page.type('Password', alex.password);
    await page.press('Log in');
    await page.see('Set a new code');
    await typeCode(page);
    await typeCode(page);
    await page.see('EURUSD');
  };

  it('buys, sells while the message is still there, closes a sheet with the back button, shares a trade with a caption, and finds it again', async () => {
    const { page } = person;
    await signIn();
    await page.press(/^EURUSD/);
    await page.press(/^Buy/);
    await page.press(/^Confirm Buy/);
    await page.see('Bought 0.01 EURUSD');
    await page.press(/^Sell/);
    await page.see('Confirm Sell');
    await page.goBack();
    await page.press(/^Buy/);
    await page.press('Cancel');
    await page.press('Portfolio');
    await page.press('History');
    const profit = /@.*\+\$/;
    await page.press(profit);
    await page.press('Share');
    await page.type('Add a caption', ' Indeed.');
    await page.see("You're making some serious money! Indeed.");
    await page.press('Close');
    await page.press('Back');
    // Takes the focus from the trade, which stays visible.
    await page.press('History');
    await page.press(profit);
    await page.see('Trade ID');
  });

  it('still shows the trades of a group below another one after a look at one of them', async () => {
    const { page, url } = person;
    await steerSandbox(url, 'price/GBPUSD', { bid: '1.35' });
    await signIn();
    for (const symbol of [/^EURUSD/, /^GBPUSD/]) {
      await page.press(symbol);
      for (const trades of [1, 2, 3]) {
        await page.press(/^Buy/);
        await page.press(/^Confirm Buy/);
        await page.see(`Trades\n${trades}`);
      }
      await page.goBack();
    }
    await page.press('Portfolio');
    await page.press(/^EURUSD/);
    await page.press(/^GBPUSD/);
    const trade = /@1\.3/;
    await page.press(trade);
    await page.see('Trade ID');
    await page.press('Back');
    // Takes the focus from the trade.
    await page.press(/^Close trade GBPUSD/);
    await page.press('Confirm');
    await page.see('Trade closed');
    await page.press(trade);
    await page.see('Trade ID');
  });

  it('deposits after a reload, and leaves the result with one step back', async () => {
    const { page } = person;
    await signIn();
    await page.reload();
    await typeCode(page);
    await page.press('Profile');
    await page.press(/^Show amounts/);
    await page.press('Deposit');
    await page.press(/^Visa/);
    await page.press('$200');
    await page.press('Confirm');
    await page.inFrame(() => page.press('Pay'));
    await page.see('Deposit completed');
    await page.goBack();
    await page.press(/^Visa/);
  });

  it('withdraws, and signs out', async () => {
    const { page } = person;
    await signIn();
    await page.press('Profile');
    await page.press('Withdraw');
    await page.press(/First Bank/);
    await page.type('Withdraw amount', '30');
    await page.press('Confirm');
    await page.see('Withdrawal completed');
    await page.press('Close');
    await page.press('Back');
    await page.press(/^Alex Morgan/);
    await page.press('Log out');
    await page.press('Sign in');
  });

  it('opens a page whose code could not be loaded before', async () => {
    const { page, url } = person;
    const faults = `${url}/sandbox/faults`;
    const fault = JSON.stringify({ kind: 'http-gateway', path: '/assets/LoginPage', status: 502 });
    await fetch(faults, { method: 'POST', body: fault, headers: { 'Content-Type': 'application/json' } });
    await page.goto(`${url}/start`);
    await page.press('Sign in');
    await page.press('Please try again');
    await fetch(faults, { method: 'DELETE' });
    await page.press('Please try again');
    await page.see('Forgot password?');
  });

  it('uploads pictures of a document', async () => {
    const { page } = person;
    await signIn('omar@example.com');
    await page.press('Profile');
    await page.press(/^Omar Silva/);
    await page.press('Verify account');
    await page.press('Passport');
    for (const side of ['first page', 'address page']) {
      await page.press(side);
      await page.press('Upload from Gallery');
      await page.choose(join(import.meta.dirname, '../public/icon-512.png'));
    }
    await page.press('Continue');
    await page.type('First name', 'Omar');
    await page.type('Last name', 'Silva');
    await page.type('Document number', 'A1234567');
    await page.press('Document does not expire');
    await page.press('Confirm');
    await page.press('Utility bill');
  });
});
