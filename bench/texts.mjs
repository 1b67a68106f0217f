// 10,000 lookups of messages in the browser, against the limit.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { build, preview } from 'vite';
import { findChromium } from '../scripts/chromium.mjs';
import { freePort, root } from '../scripts/prepare.mjs';

const limit = 20;
const outDir = mkdtempSync(join(tmpdir(), 'qrv-bench-'));
const config = { root: join(root, 'bench', 'texts'), configFile: false, publicDir: false, logLevel: 'error' };
await build({ ...config, build: { outDir, emptyOutDir: true, target: 'es2022' } });
const port = await freePort(5355);
const server = await preview({ ...config, build: { outDir }, preview: { port, host: '127.0.0.1' } });
const browser = await chromium.launch({ executablePath: findChromium() });

try {
  const page = await browser.newPage();
  await page.goto(`http://127.0.0.1:${port}/`);
  await page.waitForFunction(() => 'bench' in window);
  for (const [name, time] of await page.evaluate(() => window.bench)) {
    const isFine = time < limit;
    console.log(`10,000 lookups ${name.padEnd(20)}${time.toFixed(1).padStart(6)} ms${isFine ? '' : `  ✗ more than ${limit}`}`);
    if (!isFine) process.exitCode = 1;
  }
} finally {
  await browser.close();
  await server.close();
  rmSync(outDir, { recursive: true, force: true });
}
