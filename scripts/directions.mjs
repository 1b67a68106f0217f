// Checks which way imports go: screens → state holders → services → backend, l10n, app/core; and that none run in a circle.
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';
import { root } from './prepare.mjs';

const feature = /^src\/(session|trading|accounts|onboarding|money|profile|notifications|content)\//;
const shell = /^src\/app\/(?!core\/|configuration\/|settings\/|analytics\/|theme\/|countries)/;
const view = /\.tsx$/;
const folderOf = (file) =>
  file
    .split('/')
    .slice(0, file.startsWith('src/trading/') ? 3 : 2)
    .join('/');

const rules = [
  { says: 'app/core stands alone', from: /^src\/app\/core\//, to: /^src\/(?!app\/core\/)/ },
  { says: 'backend and l10n know no feature, control or page', from: /^src\/(backend|l10n)\//, to: [feature, /^src\/design\//, shell] },
  { says: 'design knows no feature and no backend', from: /^src\/design\//, to: [feature, /^src\/backend\//, shell] },
  { says: 'features do not use the shell around them', from: feature, to: shell },
  { says: 'the app and its sandbox share no code', from: /^src\//, to: /^sandbox\// },
  { says: 'the app and its sandbox share no code', from: /^sandbox\//, to: /^src\// },
  {
    says: "another feature's pages and state holders are its own",
    from: feature,
    to: /(Page\.tsx|Holder\.ts)$/,
    unless: (from, to) => folderOf(from) === folderOf(to) || !feature.test(to),
  },
  {
    says: 'services and state holders know no views',
    from: /^src\/.+\.ts$/,
    to: view,
    unless: (from, to) => /^src\/app\/(router\/|start\.ts)/.test(from) || /^src\/(l10n|app\/core)\//.test(to),
  },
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
  return [path, `${path}.ts`, `${path}.tsx`, `${path}/index.ts`].find(
    (each) => existsSync(join(root, each)) && statSync(join(root, each)).isFile(),
  );
}

/** What a file needs when it runs; types are gone by then, and what is loaded later makes no circle. */
function importsOf(file) {
  const code = readFileSync(join(root, file), 'utf8').replace(/\/\*[\s\S]*?\*\/|^\s*\/\/.*$/gm, '');
  const found = [];
  for (const [, clause, target] of code.matchAll(/^(?:import|export)\s+([^'"]*?from\s+)?['"](\.[^'"]+)['"]/gm)) {
    const onlyTypes = /^type\s/.test(clause ?? '') || /^\{(\s*type\s+[^,}]+,?)+\s*\}\s*from/.test(clause ?? '');
    found.push({ target, onlyTypes, isLater: false });
  }
  for (const [, target] of code.matchAll(/\bimport\(\s*['"](\.[^'"]+)['"]\s*\)/g)) found.push({ target, onlyTypes: false, isLater: true });
  return found.flatMap(({ target, ...rest }) => {
    const to = resolve(file, target);
    return to ? [{ to, ...rest }] : [];
  });
}

const graph = new Map([...sources('src'), ...sources('sandbox')].map((file) => [file, importsOf(file)]));
const faults = [];

for (const [from, imports] of graph) {
  for (const { to, onlyTypes, isLater } of imports) {
    if (onlyTypes || (isLater && shell.test(from))) continue;
    for (const rule of rules) {
      if (!rule.from.test(from) || ![rule.to].flat().some((pattern) => pattern.test(to)) || rule.unless?.(from, to)) continue;
      faults.push(`${from} → ${to}: ${rule.says}`);
    }
  }
}

const done = new Set();
function walk(file, path) {
  if (path.includes(file)) return void faults.push(`a circle: ${[...path.slice(path.indexOf(file)), file].join(' → ')}`);
  if (done.has(file)) return;
  for (const { to, onlyTypes, isLater } of graph.get(file) ?? []) if (!onlyTypes && !isLater) walk(to, [...path, file]);
  done.add(file);
}
for (const file of graph.keys()) walk(file, []);

if (faults.length > 0) {
  console.error(faults.join('\n'));
  process.exit(1);
}
console.log(`${graph.size} files, all imports go the right way`);
