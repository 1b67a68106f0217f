// Opens a bench's pages in a browser with the simulated hub, and measures the main thread of each.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium } from 'playwright-core';
import { build, preview } from 'vite';
import { findChromium } from '../../scripts/chromium.mjs';
import { freePort, root } from '../../scripts/prepare.mjs';
import { playBroker } from './broker.mjs';
import { mainThread } from './mainThread.mjs';

const wait = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Builds `bench/<folder>`, opens it in a browser for `run`, and cleans up. */
export async function withPages(folder, firstPort, run) {
  const outDir = mkdtempSync(join(tmpdir(), 'qrv-bench-'));
  const broker = playBroker();
  const config = {
    ...{ root, configFile: false, publicDir: false, logLevel: 'error', plugins: [react(), broker.plugin] },
    define: { 'import.meta.env.BENCH': JSON.stringify(folder) },
  };
  const input = join(root, 'bench', 'index.html');
  await build({
    ...config,
    build: { outDir, emptyOutDir: true, target: 'es2022', rolldownOptions: { input } },
  });
  const port = await freePort(firstPort);
  const server = await preview({ ...config, build: { outDir }, preview: { port, host: '127.0.0.1' } });
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--enable-precise-memory-info'] });

  async function open(side) {
    const context = await browser.newContext({ viewport: { width: 375, height: 812 }, deviceScaleFactor: 2 });
    const page = await context.newPage();
    page.on('pageerror', (error) => console.error(error));
    await page.goto(`http://127.0.0.1:${port}/bench/?side=${side}`);
    await page.waitForFunction(() => 'bench' in window);
    const session = await context.newCDPSession(page);
    // CPU time instead of wall-clock time, so that other programs on the machine do not count.
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const metric = async (name) => (await session.send('Performance.getMetrics')).metrics.find((each) => each.name === name)?.value ?? 0;
    return { context, page, session, metric };
  }

  const scripts = new Map();
  /** The broker's messages for this load. A separate page generates them, so that no measured page has to collect the garbage. */
  async function scriptOf(...load) {
    const key = String(load);
    if (!scripts.has(key)) {
      const { context, page } = await open('');
      scripts.set(key, await page.evaluate((each) => window.bench.script(...each), load));
      await context.close();
    }
    return scripts.get(key);
  }

  /** What texts and charts show. */
  const sight = (page) =>
    page.evaluate(() => [document.body.textContent, ...[...document.querySelectorAll('canvas')].map((each) => each.toDataURL())].join());

  /** Texts and renders per second. Throws when nothing moves. */
  async function writing(page) {
    const before = await sight(page);
    const written = await page.evaluate(async () => {
      let texts = 0;
      let rounds = 0;
      const observer = new MutationObserver((changes) => {
        texts += changes.length;
        rounds++;
      });
      observer.observe(document.body, { subtree: true, characterData: true });
      await new Promise((resolve) => setTimeout(resolve, 2000));
      observer.disconnect();
      return { texts: texts / 2, rounds: rounds / 2 };
    });
    if (before === (await sight(page))) throw new Error(`Nothing moves on ${page.url()}`);
    return written;
  }

  /** Measures the share of the main thread that a page uses under a load, and its longest task in milliseconds. */
  async function measure(side, load, slowdown, seconds) {
    const script = await scriptOf(...load);
    broker.learn(script);
    const { context, page, session } = await open(side);
    await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    broker.begin(script);
    await wait(1500);
    const written = await writing(page);
    const before = broker.sent;
    const { busy: time, longest } = await mainThread(browser, page, () => wait(seconds * 1000));
    // A busy machine sends fewer messages, so the time per message counts.
    const busy = time / ((broker.sent - before) * script.streams[0].every);
    broker.stop();
    await context.close();
    return { busy, longest, ...written };
  }

  try {
    await run({ open, measure, scriptOf, broker });
  } finally {
    broker.close();
    await browser.close();
    await server.close();
    rmSync(outDir, { recursive: true, force: true });
  }
}
