// Runs the browser tests; with an argument only the files whose names contain it.
import { findChromium } from './chromium.mjs';
import { binary, buildApp, checkNode, installPackages, run } from './prepare.mjs';
import { findWebKit, withoutWebKit } from './webkit.mjs';

checkNode();
const chromium = findChromium();
if (!chromium) process.exit(1);
const names = process.argv.slice(2);
const isWebKitWanted = names.length === 0 || names.some((name) => 'webkit.journey.ts'.includes(name));
const hasWebKit = isWebKitWanted && findWebKit();
installPackages();
const env = { ...process.env, CHROMIUM_PATH: chromium, WEBKIT_JOURNEYS: hasWebKit ? '1' : '' };
await buildApp();
if (isWebKitWanted && !hasWebKit) console.log(withoutWebKit);
run(process.execPath, [binary('vitest'), 'run', '--config', 'e2e/vitest.config.ts', ...names], { env });
