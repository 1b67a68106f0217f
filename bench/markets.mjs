// The markets page under a storm of quotes, against a bare page that writes the same texts straight into its cells.
// `--short` measures for a shorter time and with fewer quotes.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium } from 'playwright-core';
import { build, preview } from 'vite';
import { findChromium } from '../scripts/chromium.mjs';
import { freePort, root } from '../scripts/prepare.mjs';

const isShort = process.argv.includes('--short');
const seconds = isShort ? 3 : 10;
const minute = isShort ? 60_000 : 600_000;
const wanted = { ratio: 1.5, frame: 50, growth: 1 };

const outDir = mkdtempSync(join(tmpdir(), 'qrv-bench-'));
const config = { root: join(root, 'bench', 'markets'), configFile: false, publicDir: false, logLevel: 'error', plugins: [react()] };
await build({ ...config, build: { outDir, emptyOutDir: true, target: 'es2022' } });
const port = await freePort(5380);
const server = await preview({ ...config, build: { outDir }, preview: { port, host: '127.0.0.1' } });
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--enable-precise-memory-info'] });

const wait = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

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
async function measure(side, rate, slowdown) {
  const { context, page, session, metric } = await open(side);
  const look = async () => ({
    ...(await page.evaluate(() => ({ text: document.body.textContent, frames: window.bench.frames, longest: window.bench.longestFrame }))),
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
  if (after.text === before.text || !/\d\.\d{5}/.test(after.text.replace(/\s/g, '')))
    throw new Error(`The ${side} page shows no moving prices`);
  return { time: ((after.time - before.time) * 1000) / (after.frames - before.frames), longestFrame: after.longest };
}

async function heapAfter({ page, session, metric }, quotes) {
  await page.evaluate((count) => window.bench.rush(count), quotes);
  for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage');
  return (await metric('JSHeapUsedSize')) / 1024 / 1024;
}

let isFine = true;
const judge = (holds) => {
  isFine &&= holds;
  return holds ? '' : '  ✗';
};

try {
  console.log('Main-thread time for each frame (ms)      app   bare  ratio  longest frame');
  for (const slowdown of [1, 4]) {
    for (const rate of [1000, 10_000]) {
      const app = await measure('app', rate, slowdown);
      const bare = await measure('bare', rate, slowdown);
      const ratio = app.time / bare.time;
      const frame = Math.max(app.longestFrame, bare.longestFrame);
      const label = `${rate} quotes a second${slowdown > 1 ? `, ${slowdown}× slower` : ''}`;
      console.log(
        `${label.padEnd(38)}${app.time.toFixed(2).padStart(7)}${bare.time.toFixed(2).padStart(7)}${ratio.toFixed(2).padStart(7)}  ${
          frame > 0 ? `${frame.toFixed(0)} ms` : `under ${wanted.frame} ms`
        }${judge(ratio <= wanted.ratio && frame <= wanted.frame)}`,
      );
    }
  }
  const side = await open('app');
  const first = await heapAfter(side, minute);
  const last = await heapAfter(side, minute * 9);
  console.log(
    `Heap after one minute of quotes ${first.toFixed(2)} MB, after ten ${last.toFixed(2)} MB${judge(last - first < wanted.growth)}`,
  );
} finally {
  await browser.close();
  await server.close();
  rmSync(outDir, { recursive: true, force: true });
}
process.exitCode = isFine ? 0 : 1;
