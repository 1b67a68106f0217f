// Checks which way imports go: each storey uses only those above it, and no two folders import each other.
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';
import { root } from './prepare.mjs';

/** From the ground up, as the README draws them. */
const storeys = [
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

/** Types count as well: whoever needs a folder's types cannot be read without it. */
function importsOf(file) {
  const code = readFileSync(join(root, file), 'utf8').replace(/\/\*[\s\S]*?\*\/|^\s*\/\/.*$/gm, '');
  const targets = [...code.matchAll(/^(?:import|export)\s+(?:[^'"]*?from\s+)?['"](\.[^'"]+)['"]|\bimport\(\s*['"](\.[^'"]+)['"]\s*\)/gm)];
  return targets.flatMap(([, now, later]) => resolve(file, now ?? later) ?? []).filter((target) => /\.tsx?$/.test(target));
}

const storeyOf = (file) => /^src\/(\w+)\//.exec(file)?.[1];
const faults = new Set();
/** One import from folder to folder, for the message. */
const ways = new Map();
let count = 0;

for (const from of [...sources('src'), ...sources('sandbox')]) {
  count++;
  for (const to of importsOf(from)) {
    const say = (fault) => faults.add(`${from} → ${to}: ${fault}`);
    if (from.split('/')[0] !== to.split('/')[0]) say('the app and its sandbox share no code');
    const [storey, used] = [storeyOf(from), storeyOf(to)];
    if (storey === 'testing') continue;
    if (used === 'testing') say('doubles are for tests');
    else if (storey && used && storeys.indexOf(used) > storeys.indexOf(storey)) say(`${storey} stands above ${used}`);
    else if (storey && !storeys.includes(storey)) say(`${storey} is no storey yet`);
    if (storey && dirname(from) !== dirname(to)) ways.set(`${dirname(from)} → ${dirname(to)}`, `${from} → ${to}`);
  }
}

for (const [way, example] of ways) {
  const [from, to] = way.split(' → ');
  const back = ways.get(`${to} → ${from}`);
  if (back && from < to) faults.add(`${from} and ${to} import each other: ${example}, ${back}`);
}

if (faults.size > 0) {
  console.error([...faults].join('\n'));
  process.exit(1);
}
console.log(`${count} files, all imports go the right way`);
