import { type Browser, type BrowserContext, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect } from 'vitest';
import type { Broker } from '../sandbox/otherBroker';
import type { SendWebPush } from '../sandbox/outside/webPush';
import { startSandbox } from '../sandbox/server';
import { steerSandbox } from './steerSandbox';

/** The other broker has hosts of its own. */
const localHosts = ['http://*.localhost:*', 'ws://*.localhost:*'];

type Sandbox = Awaited<ReturnType<typeof startSandbox>>;

export interface Person {
  /** The app's URL. */
  readonly url: string;
  readonly context: BrowserContext;
  readonly page: Page;
  /** Another tab of the same browser. */
  readonly openTab: (path?: string) => Promise<Page>;
  /** Calls the sandbox's console API, such as `faults` or `tokens/expire`. */
  readonly steer: (path: string, body?: unknown, method?: string) => Promise<unknown>;
}

/** The page's text, for the message of a failed wait. */
const sightOf = async (page: Page): Promise<string> =>
  `${page.url()} shows:\n${await page.locator('body').innerText({ timeout: 2000 }).catch(String)}`;

interface PersonOptions extends BrowserContextOptions {
  /** Address of this machine under which the browser finds the sandbox. */
  readonly host?: string | undefined;
  /** Enables the back/forward cache, as on phones. The other tests run without it. */
  readonly keepsPages?: boolean;
  /** Folder of the built app. */
  readonly app?: string;
  /** Another broker than the usual one. */
  readonly broker?: Broker;
  /** Receives what the broker sends to closed apps. */
  readonly sendWebPush?: SendWebPush;
}

/** A phone browser with empty storage and a sandbox with seed data, for one test. */
export function usePerson({
  host = '127.0.0.1',
  keepsPages = false,
  app = 'dist',
  broker,
  sendWebPush,
  ...options
}: PersonOptions = {}): Person {
  let browser: Browser | undefined;
  let sandbox: Sandbox | undefined;
  let context: BrowserContext | undefined;
  let page: Page | undefined;
  let broken: string[] = [];

  const there = <T>(value: T | undefined): T => {
    if (value === undefined) throw new Error('Only inside of a test');
    return value;
  };

  const watch = (tab: Page): Page => {
    tab.on('pageerror', (error) => broken.push(String(error)));
    // Fails on violations of the content security policy, except for inline handlers in external articles.
    tab.on('console', (message) => {
      if (/^(?!Executing inline event handler).*Content.Security.Policy/i.test(message.text())) broken.push(message.text());
    });
    return tab;
  };

  const steer = (path: string, body?: unknown, method?: string) => steerSandbox(there(sandbox).url, path, body, method);

  beforeAll(async () => {
    const executablePath = process.env.CHROMIUM_PATH ?? '/usr/bin/chromium';
    [browser, sandbox] = await Promise.all([
      chromium.launch({
        executablePath,
        args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
        ignoreDefaultArgs: keepsPages ? ['--disable-back-forward-cache'] : [],
      }),
      startSandbox({ port: 0, host, app, broker, sendWebPush, services: broker ? localHosts : [], settings: { speed: 20 } }),
    ]);
  });

  beforeEach(async () => {
    await steer('reset', {});
    await steer('faults', undefined, 'DELETE');
    broken = [];
    context = await there(browser).newContext({
      baseURL: there(sandbox).url,
      viewport: { width: 375, height: 812 },
      hasTouch: true,
      isMobile: true,
      locale: 'en-GB',
      timezoneId: 'Europe/London',
      reducedMotion: 'reduce',
      serviceWorkers: 'block',
      ...options,
    });
    // Long enough for busy machines: only what never happens is a failure.
    context.setDefaultTimeout(45_000);
    page = watch(await context.newPage());
  });

  afterEach(async ({ task }) => {
    if (task.result?.state === 'fail') for (const tab of context?.pages() ?? []) console.error(await sightOf(tab));
    await context?.close();
    expect(broken, 'errors that nobody caught').toEqual([]);
  });

  afterAll(async () => {
    await browser?.close();
    await sandbox?.close();
  });

  return {
    get url() {
      return there(sandbox).url;
    },
    get context() {
      return there(context);
    },
    get page() {
      return there(page);
    },
    openTab: async (path = '/') => {
      const tab = watch(await there(context).newPage());
      await tab.goto(path);
      return tab;
    },
    steer,
  };
}
