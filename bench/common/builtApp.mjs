import { chromium } from 'playwright-core';
import { findChromium } from '../../scripts/chromium.mjs';
import { answers, buildApp, freePort, startSandbox } from '../../scripts/prepare.mjs';
import { slowNetwork } from './slowNetwork.mjs';

const code = '123456';

/** Starts the built app with its sandbox and a browser for `run`, and ends them. `network`: how slow the way to the sandbox is. */
export async function withBuiltApp(firstPort, run, network) {
  await buildApp();
  const port = await freePort(firstPort);
  const sandbox = startSandbox({ SANDBOX_PORT: String(port), SANDBOX_HOST: '127.0.0.1', SANDBOX_APP: 'dist', SANDBOX_QUIET: '1' });
  await answers(`http://127.0.0.1:${port}/api/ping`);
  const browser = await chromium.launch({ executablePath: findChromium() });

  /** A phone without cache or stored data. */
  async function openPhone(options) {
    const slow = network && (await slowNetwork(port, network));
    const baseURL = slow?.url ?? `http://127.0.0.1:${port}`;
    const context = await browser.newContext({
      ...{ baseURL, viewport: { width: 375, height: 812 }, hasTouch: true, isMobile: true, locale: 'en-GB' },
      ...options,
    });
    context.on('close', () => slow?.close());
    const page = await context.newPage();
    return { context, page, session: await context.newCDPSession(page) };
  }

  try {
    await run({ browser, openPhone });
  } finally {
    await browser.close();
    sandbox.kill('SIGTERM');
  }
}

/** Up to the keypad for the access code. */
export async function submitLogin(page) {
  await page.goto('/login?login-type=email');
  await page.getByLabel('Your Email').fill('alex@example.com');
  await page.getByLabel('Password', { exact: true }).fill('Secret123');
  await page.getByRole('button', { name: 'Log in' }).click();
}

export async function typeCode(page, repeats = 1) {
  for (const digit of code.repeat(repeats)) {
    await page.getByRole('button', { name: digit, exact: true }).click();
    await page.waitForTimeout(200);
  }
}
