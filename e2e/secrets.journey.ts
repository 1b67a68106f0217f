import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { readDevice } from './device';
import { press } from './press';
import { alex, setCode, signIn, submitLogin, typeCode } from './steps';

const accessCode = '907351';

/** Requests to external services, except the one that identifies the user. */
const isReport = (address: string): boolean => /\/outside\/(?!analytics\/identity)/.test(address);

/** Records everything that the page writes to logs, external services and URLs, and the tokens that must not appear there. */
function listen(page: Page) {
  const written: string[] = [];
  const tokens: string[] = [];
  page.on('console', (message) => written.push(`console: ${message.text()}`));
  page.on('framenavigated', (frame) => written.push(`history: ${frame.url()}`));
  page.on('request', (request) => {
    written.push(`address: ${request.url()}`);
    if (isReport(request.url())) written.push(`report: ${request.postData()}`);
  });
  page.on('response', async (response) => {
    if (!/signin|token\/refresh/.test(response.url())) return;
    const pair = (await response.json().catch(() => ({}))) as Readonly<Record<string, unknown>>;
    tokens.push(...[pair.accessToken, pair.refreshToken].filter((token) => typeof token === 'string'));
  });
  return { written, tokens };
}

/** The surname of the user, but not the bank that is among the instruments. */
const surname = /(?<!J\.P\. )Morgan/;

/** Each occurrence of the secret with a few characters around it. */
function around(text: string, secret: string | RegExp): string[] {
  const at = typeof secret === 'string' ? text.indexOf(secret) : text.search(secret);
  return at < 0 ? [] : [text.slice(Math.max(0, at - 80), at + 40)];
}

const refused = (page: Page, label: string) => page.getByLabel(label, { exact: true }).and(page.locator('[aria-invalid=true]'));

describe('logs, reports and URLs', () => {
  const person = usePerson();

  it('contain no secrets and no personal data', async () => {
    const { page, steer } = person;
    const { written, tokens } = listen(page);
    const secrets = ['Wrong1234', alex.password, 'Fresh1234', accessCode, alex.email, alex.phone, surname, 'has arrived'];

    await steer('faults', { kind: 'http-status', path: 'users/device', status: 500 });
    await submitLogin(page, { email: alex.email, password: 'Wrong1234' });
    await refused(page, 'Password').waitFor();
    await page.getByLabel('Password', { exact: true }).fill(alex.password);
    await press(page.getByRole('button', { name: 'Log in' }));
    await setCode(page, accessCode);
    await page.waitForURL(/\/markets$/);
    await press(page.getByRole('button', { name: /^Notifications/ }));
    await press(page.getByText('has arrived').first());
    await page.getByRole('dialog', { name: 'Deposit' }).waitFor();

    await page.goto('/change-password/email');
    await typeCode(page, accessCode);
    await press(page.getByRole('button', { name: 'Send code' }));
    await page.getByLabel('Verification code').fill('000000');
    await page.getByLabel('Current Password').fill('Wrong1234');
    await page.getByLabel('New Password').fill('Fresh1234');
    await page.getByLabel('Confirm Password').fill('Fresh1234');
    const submit = page.getByRole('button', { name: 'Change Password' });
    await press(submit);
    await refused(page, 'Verification code').waitFor();
    await page.getByLabel('Verification code').fill('123456');
    await press(submit);
    await refused(page, 'Current Password').waitFor();
    await page.getByLabel('Current Password').fill(alex.password);

    const reported = async () => {
      const calls = (await steer('requests')) as readonly { readonly path: string; readonly body: unknown }[];
      return calls.map(({ path, body }) => (isReport(path) ? `report: ${path} ${JSON.stringify(body)}` : path));
    };
    const everything = async () => [...written, ...(await reported()), await readDevice(page)].join('\n');
    // Logs and reports are written with a delay.
    const kinds = ['"log_in_success"', '"errorId"', 'SubmitEvent{verificationCode'];
    await expect
      .poll(async () => {
        const text = await everything();
        return kinds.filter((kind) => !text.includes(kind));
      })
      .toEqual([]);
    expect(tokens.length).toBeGreaterThan(2);

    await steer('faults', { kind: 'http-status', path: 'profile/password', status: 500, times: 1 });
    await press(submit);
    await press(page.getByRole('button', { name: 'Unexpected error' }));
    const saving = page.waitForEvent('download');
    await press(page.getByRole('button', { name: 'Save diagnostic log' }));
    const file = await readFile(await (await saving).path(), 'utf8');
    expect(file.split('\r\n').length).toBeGreaterThan(50);

    const text = `${await everything()}\n${file}`;
    expect([...secrets, ...tokens].flatMap((secret) => around(text, secret))).toEqual([]);
  });
});

describe('another user on the same device', () => {
  const person = usePerson();

  it('finds no data of the previous one, whose session ended during slow requests', async () => {
    const { page, steer } = person;
    // Prices and times may contain the digits of an account id.
    const accountId = /(?<![\d.])1001(?!\.?\d)/;
    const traces = ['500001', '700001', accountId, 'Alex', surname, alex.email, alex.phone];
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile' }));
    await page.getByText('500001').first().waitFor();
    await press(page.getByRole('link', { name: 'Trading' }));
    await press(page.getByText('EURUSD').first());

    await steer('faults', { kind: 'http-delay', path: '/api/', ms: 700 });
    await steer('tokens/expire', { refresh: true });
    await press(page.getByRole('link', { name: 'Portfolio' }));
    await steer('hub/drop', {});
    await page.getByRole('button', { name: 'Sign in' }).waitFor();
    await page.reload();
    await page.goBack();
    await press(page.getByRole('button', { name: 'Sign in' }));
    const kept = await readDevice(page);
    expect(traces.flatMap((trace) => around(kept, trace))).toEqual([]);

    await press(page.getByRole('radio', { name: 'Email' }));
    expect(await page.getByLabel('Your Email').inputValue()).toBe('');
    await page.getByLabel('Your Email').fill('lena@example.com');
    await page.getByLabel('Password', { exact: true }).fill(alex.password);
    await press(page.getByRole('button', { name: 'Log in' }));
    await setCode(page);
    await page.waitForURL('/1004/markets');
    for (const [tab, sight] of [
      ['Trading', 'EURUSD'],
      ['Portfolio', 'Trades'],
      ['Profile', '500004'],
    ] as const) {
      await press(page.getByRole('link', { name: tab }));
      await page.getByText(sight).first().waitFor();
      const shown = await page.locator('body').innerText();
      expect(traces.flatMap((trace) => around(shown, trace))).toEqual([]);
    }
  });

  it('starts on their own page instead of the one in the address', async () => {
    const { page } = person;
    await page.goto('/1001/portfolio');
    await press(page.getByRole('button', { name: 'Sign in' }));
    await press(page.getByRole('radio', { name: 'Email' }));
    await page.getByLabel('Your Email').fill('lena@example.com');
    await page.getByLabel('Password', { exact: true }).fill(alex.password);
    await press(page.getByRole('button', { name: 'Log in' }));
    await setCode(page);
    await page.waitForURL('/1004/markets');
  });
});
