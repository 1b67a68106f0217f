// Checks the direction of imports: each layer uses only those listed before it, and neither folders nor files import each other.
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';
import { root } from './prepare.mjs';

/** From the lowest layer up, as in docs/development.md. */
const layers = [
  'core',
  'backend',
  'l10n',
  'design',
  'platform',
  'session',
  'accounts',
  'trading',
  'verification',
  'money',
  'profile',
  'notifications',
  'news',
  'interest',
  'app',
];

function* sources(folder) {
  for (const name of readdirSync(join(root, folder))) {
    const path = posix.join(folder, name);
    if (statSync(join(root, path)).isDirectory()) yield* sources(path);
    else if (/\.tsx?$/.test(name) && !/\.test\.tsx?$|\.d\.ts$/.test(name)) yield path;
  }
}

function resolve(from, target) {
  const path = posix.join(dirname(from), target);
  return [path, `${path}.ts`, `${path}.tsx`].find((each) => existsSync(join(root, each)) && statSync(join(root, each)).isFile());
}

/** Includes type imports, because a folder cannot be understood without the types it uses. */
function importsOf(file) {
  const code = readFileSync(join(root, file), 'utf8').replace(/\/\*[\s\S]*?\*\/|^\s*\/\/.*$/gm, '');
  const targets = [...code.matchAll(/^(?:import|export)\s+(?:[^'"]*?from\s+)?['"](\.[^'"]+)['"]|\bimport\(\s*['"](\.[^'"]+)['"]\s*\)/gm)];
  return targets.flatMap(([, now, later]) => resolve(file, now ?? later) ?? []).filter((target) => /\.tsx?$/.test(target));
}

const layerOf = (file) => /^src\/(\w+)\//.exec(file)?.[1];
const faults = new Set();
/** One example import per pair of folders, for the message. */
const folderImports = new Map();
const fileImports = new Map();
/** Without endings, as imports name files. */
const names = new Map();
let count = 0;

for (const from of [...sources('src'), ...sources('sandbox')]) {
  count++;
  const name = from.replace(/\.tsx?$/, '').toLowerCase();
  if (names.has(name)) faults.add(`${names.get(name)} and ${from}: Windows and macOS take one for the other`);
  names.set(name, from);
  fileImports.set(from, importsOf(from));
  for (const to of fileImports.get(from)) {
    const report = (fault) => faults.add(`${from} → ${to}: ${fault}`);
    if (from.split('/')[0] !== to.split('/')[0]) report('the app and the sandbox must not import each other');
    const [layer, used] = [layerOf(from), layerOf(to)];
    if (layer === 'testing') continue;
    if (used === 'testing') report('only tests may use test doubles');
    else if (layer && used && layers.indexOf(used) > layers.indexOf(layer)) report(`${layer} must not import the higher layer ${used}`);
    else if (layer && !layers.includes(layer)) report(`add ${layer} to the list of layers in scripts/directions.mjs`);
    if (layer && dirname(from) !== dirname(to)) folderImports.set(`${dirname(from)} → ${dirname(to)}`, `${from} → ${to}`);
  }
}

for (const [pair, example] of folderImports) {
  const [from, to] = pair.split(' → ');
  const back = folderImports.get(`${to} → ${from}`);
  if (back && from < to) faults.add(`${from} and ${to} import each other: ${example}, ${back}`);
}

/** Follows the imports of a file back to itself. */
const checked = new Set();
function findCircle(file, path) {
  const start = path.indexOf(file);
  if (start >= 0) faults.add(`These files import each other: ${[...path.slice(start), file].join(' → ')}`);
  if (checked.has(file)) return;
  checked.add(file);
  for (const next of fileImports.get(file) ?? []) findCircle(next, [...path, file]);
}
for (const file of fileImports.keys()) findCircle(file, []);

if (faults.size > 0) {
  console.error([...faults].join('\n'));
  process.exit(1);
}
console.log(`${count} files, no import goes against the layers`);
