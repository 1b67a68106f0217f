// Runs all measurements in bench/ one after another, so that they do not slow each other down.
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { checkNode, installPackages, root } from './prepare.mjs';

checkNode();
installPackages();
const folder = join(root, 'bench');
const files = readdirSync(folder).filter((name) => name.endsWith('.mjs'));
const failed = files.filter(
  (file) => spawnSync(process.execPath, [join(folder, file), ...process.argv.slice(2)], { stdio: 'inherit' }).status !== 0,
);
console.log(failed.length > 0 ? `✗ ${failed.join(', ')}` : '✓ All figures are within their limits.');
process.exit(failed.length > 0 ? 1 : 0);
