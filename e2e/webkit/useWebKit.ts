import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest';
import { startSandbox } from '../../sandbox/server';
import { steerSandbox } from '../steerSandbox';
import { startDriver } from './driver';
import { WebKitPage } from './page';

type Running = { readonly url: string; close(): Promise<void> };

/** A page in WebKit with empty storage and a sandbox with seed data, for each test. */
export function useWebKit() {
  let sandbox: Running;
  let driver: Running;
  let page: WebKitPage;

  beforeAll(async () => {
    sandbox = await startSandbox({ app: 'dist', settings: { speed: 20 } });
  });

  beforeEach(async () => {
    await steerSandbox(sandbox.url, 'reset', {});
    // A new one for each test: a driver whose browser has crashed opens no other.
    driver = await startDriver();
    page = await WebKitPage.open(driver.url);
  });

  afterEach(async ({ task }) => {
    if (task.result?.state === 'fail') console.error(`The page shows:\n${await page.text().catch(String)}`);
    await driver.close();
  });

  afterAll(() => sandbox.close());

  return {
    get page() {
      return page;
    },
    get url() {
      return sandbox.url;
    },
  };
}
