// Runs all checks: types, lint, import directions, unit tests, size and browser tests.
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findChromium } from './chromium.mjs';
import { binary, buildApp, checkNode, installPackages, root } from './prepare.mjs';
import { findWebKit, withoutWebKit } from './webkit.mjs';

checkNode();
const chromium = findChromium();
const hasWebKit = findWebKit();
installPackages();
const reports = mkdtempSync(join(tmpdir(), 'qrv-tests-'));
let passed = 0;
let failed = 0;

/** Runs one step; shows its output when it fails, or always. */
function step(name, args, { isShown = false, env = {} } = {}) {
  const began = Date.now();
  return new Promise((resolve) => {
    const child = spawn(process.execPath, args, {
      cwd: root,
      env: { ...process.env, ...env, FORCE_COLOR: process.stdout.isTTY ? '1' : '0' },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    const take = (data) => {
      // The report's path matters to this script only.
      if (isShown) process.stdout.write(String(data).replace(/^JSON report .*\n/m, ''));
      else output += data;
    };
    child.stdout.on('data', take);
    child.stderr.on('data', take);
    child.on('close', (code) => {
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${((Date.now() - began) / 1000).toFixed(1)} s)`);
      if (code !== 0 && output) console.log(output);
      resolve(code === 0);
    });
  });
}

async function check(name, args) {
  if (!(await step(name, args))) failed++;
}

async function tests(name, config, { reporter = 'default', ...options } = {}) {
  const report = join(reports, `${name}.json`);
  const isFine = await step(
    name,
    [binary('vitest'), 'run', '--config', config, `--reporter=${reporter}`, '--reporter=json', `--outputFile.json=${report}`],
    options,
  );
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'));
    passed += numPassedTests;
    // A test file that fails to load has no failed test.
    failed += numFailedTests || (isFine ? 0 : 1);
  } catch {
    failed++;
  }
}

await Promise.all([
  check('types', [binary('tsc', 'typescript'), '--noEmit']),
  check('service worker types', [binary('tsc', 'typescript'), '--noEmit', '--project', 'src/app/serviceWorker']),
  check('lint', [binary('biome', '@biomejs/biome'), 'check', '.']),
  check('import directions', ['scripts/directions.mjs']),
  tests('unit tests', 'vitest.config.ts'),
]);
await buildApp();
await check('size', ['scripts/size.mjs', '--check']);
if (chromium) {
  const env = { CHROMIUM_PATH: chromium, WEBKIT_JOURNEYS: hasWebKit ? '1' : '' };
  await tests('journeys', 'e2e/vitest.config.ts', { reporter: 'verbose', isShown: true, env });
} else {
  console.log('✗ journeys: no browser');
  failed++;
}

rmSync(reports, { recursive: true, force: true });
if (!hasWebKit) console.log(withoutWebKit);
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
