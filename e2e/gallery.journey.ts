import { dirname } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { startSandbox } from '../sandbox/server';
import { accessibilityFaults } from './accessibilityFaults';
import { misfits } from './misfits';
import { press, touch } from './press';

describe('the gallery of shared controls', () => {
  let browser: Browser;
  let server: ViteDevServer;
  let sandbox: Awaited<ReturnType<typeof startSandbox>>;

  beforeAll(async () => {
    sandbox = await startSandbox({ port: 0 });
    process.env.SANDBOX_URL = sandbox.url;
    server = await createServer({
      root: dirname(import.meta.dirname),
      cacheDir: 'node_modules/.vite/gallery',
      logLevel: 'error',
      server: { port: 5348, hmr: false, watch: null },
    });
    await server.listen();
    browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium' });
  });

  afterAll(async () => {
    await browser?.close();
    await server?.close();
    await sandbox?.close();
  });

  it('has no layout or accessibility faults on any screen size, theme and direction', async () => {
    const page = await browser.newPage({ locale: 'en-GB', reducedMotion: 'reduce' });
    await page.goto(`${server.resolvedUrls?.local[0]}gallery`);
    await page.getByRole('heading', { name: 'Type' }).waitFor();
    const found: Record<string, readonly string[]> = {};
    for (const [width, height] of [
      [375, 812],
      [320, 568],
    ] as const) {
      await page.setViewportSize({ width, height });
      for (const change of ['Dark', 'Reading direction', 'Dark', 'Reading direction']) {
        await press(page.getByRole('button', { name: change }));
        const look = await page.evaluate(() => `${document.documentElement.dataset.theme} ${document.documentElement.dir}`);
        found[`${width} ${look}`] = [...(await misfits(page)), ...(await accessibilityFaults(page))];
      }
    }
    expect(Object.keys(found)).toHaveLength(8);
    expect(Object.entries(found).filter(([, faults]) => faults.length > 0)).toEqual([]);
  });

  it('continues a number after a press on either side of it, from right to left', async () => {
    const page = await browser.newPage({ locale: 'en-GB' });
    await page.goto(`${server.resolvedUrls?.local[0]}gallery?dir=rtl`);
    const volume = page.getByLabel('Volume', { exact: true });
    await volume.scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await volume.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    await touch(page, { x: x + 10, y: y + height / 2 });
    await page.keyboard.press('Backspace');
    expect(await volume.inputValue()).toBe('0.1');
    await touch(page, { x: x + width - 10, y: y + height / 2 });
    await page.keyboard.press('Backspace');
    expect(await volume.inputValue()).toBe('0.');
  });
});
