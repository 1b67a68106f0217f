// Runs the browser tests; with an argument only the files whose names contain it.
import { findChromium } from './chromium.mjs';
import { binary, buildApp, checkNode, installPackages, run } from './prepare.mjs';

checkNode();
const chromium = findChromium();
if (!chromium) process.exit(1);
installPackages();
const env = { ...process.env, CHROMIUM_PATH: chromium };
buildApp();
run(process.execPath, [binary('vitest'), 'run', '--config', 'e2e/vitest.config.ts', ...process.argv.slice(2)], { env });
