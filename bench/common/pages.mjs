// Opens a bench's page in a browser, and measures it against a bare page that shows the same.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium } from 'playwright-core';
import { build, preview } from 'vite';
import { findChromium } from '../../scripts/chromium.mjs';
import { freePort, root } from '../../scripts/prepare.mjs';

const wait = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Builds `bench/<folder>`, opens it in a browser for `run`, and cleans up. */
export async function withPages(folder, firstPort, run) {
  const outDir = mkdtempSync(join(tmpdir(), 'qrv-bench-'));
  const config = {
    ...{ root: join(root, 'bench'), configFile: false, publicDir: false, logLevel: 'error', plugins: [react()] },
    define: { 'import.meta.env.BENCH': JSON.stringify(folder) },
  };
  await build({ ...config, build: { outDir, emptyOutDir: true, target: 'es2022' } });
  const port = await freePort(firstPort);
  const server = await preview({ ...config, build: { outDir }, preview: { port, host: '127.0.0.1' } });
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--enable-precise-memory-info'] });

  async function open(side) {
    const context = await browser.newContext({ viewport: { width: 375, height: 812 }, deviceScaleFactor: 2 });
    const page = await context.newPage();
    page.on('pageerror', (error) => console.error(error));
    await page.goto(`http://127.0.0.1:${port}/${side === 'bare' ? '?bare' : ''}`);
    await page.waitForFunction(() => 'bench' in window);
    const session = await context.newCDPSession(page);
    // Time of the processor, not of the clock: other programs on the machine do not count.
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const metric = async (name) => (await session.send('Performance.getMetrics')).metrics.find((each) => each.name === name)?.value ?? 0;
    return { context, page, session, metric };
  }

  /** Milliseconds of main-thread time for each frame, and the longest frame over 50 ms. */
  async function measure(side, rate, slowdown, seconds) {
    const { context, page, session, metric } = await open(side);
    const look = async () => ({
      ...(await page.evaluate(() => ({
        text: document.body.textContent,
        frames: window.bench.frames,
        longest: window.bench.longestFrame,
      }))),
      time: await metric('TaskDuration'),
    });
    await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await page.evaluate((quotes) => window.bench.start(quotes), rate);
    await wait(1500);
    await page.evaluate(() => {
      window.bench.longestFrame = 0;
    });
    const before = await look();
    await wait(seconds * 1000);
    const after = await look();
    await context.close();
    if (after.text === before.text || !/\d\.\d{5}/.test(after.text.replace(/\s/g, ''))) {
      throw new Error(`The ${side} page shows no moving prices`);
    }
    return { time: ((after.time - before.time) * 1000) / (after.frames - before.frames), longestFrame: after.longest };
  }

  try {
    await run({ open, measure });
  } finally {
    await browser.close();
    await server.close();
    rmSync(outDir, { recursive: true, force: true });
  }
}
