import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { addDemoAccount, signIn } from './steps';

describe('opening another account', () => {
  const person = usePerson({ permissions: ['clipboard-read', 'clipboard-write'] });

  it('opens the account as offered, selects it, copies its login, and explains the waiting time for the next one', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await addDemoAccount(page);
    await page.waitForURL(/demo\/new-account$/);
    const card = page.locator('li[aria-current=true]');
    await press(card.getByRole('button', { name: /^Max\. Leverage/ }));
    await press(page.getByRole('option', { name: '1:50', exact: true }));
    await press(card.getByRole('button', { name: /^DEMO balance/ }));
    await press(page.getByRole('option', { name: '$50,000' }));
    await press(card.getByRole('button', { name: 'Create' }), { times: 2 });

    await page.waitForURL(/trading-accounts$/);
    const opened = page.locator('li[aria-current=true]');
    await opened.getByText('700101').waitFor();
    await press(page.getByRole('button', { name: 'Show amounts' }));
    await opened.getByText('$50,000').first().waitFor();

    await press(opened.getByRole('button', { name: 'Trading account details 700101' }));
    await press(page.getByRole('button', { name: 'Copy Login: 700101' }));
    await page.getByText('Login copied to clipboard').waitFor();
    expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('700101');

    await steer('faults', { kind: 'http-status', method: 'POST', path: 'items/demo', status: 400 });
    await press(page.getByRole('button', { name: 'Back' }));
    await addDemoAccount(page);
    await press(card.getByRole('button', { name: 'Create' }));
    await page.getByText(/due to the time interval limit/).waitFor();
    await card.getByRole('button', { name: 'Create', disabled: false }).waitFor();
    // It can be scrolled out from under the message.
    await card.getByRole('button', { name: 'Create' }).hover({ trial: true });
    expect(await page.getByText(/due to the time interval limit/).count()).toBe(1);
  });

  it('opens one account for a user who leaves and tries again, although a gateway has said that the broker is down', async () => {
    const { page, steer } = person;
    const count = async () => ((await steer('state')) as { readonly accounts: readonly unknown[] }).accounts.length;
    await signIn(page);
    const before = await count();
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await addDemoAccount(page);
    const create = page.locator('li[aria-current=true]').getByRole('button', { name: 'Create' });
    const body = JSON.stringify({ traceId: 'gateway-1' });
    await steer('faults', { kind: 'http-gateway', method: 'POST', path: 'items/demo', status: 503, body, ms: 0, times: 1 });
    await press(create);
    await page.getByText('Service currently unavailable').waitFor();
    await expect.poll(count).toBe(before + 1);
    await press(page.getByRole('button', { name: 'Back' }));
    await addDemoAccount(page);
    await press(create);
    await page.waitForURL(/trading-accounts$/);
    expect(await count()).toBe(before + 1);
  });
});
