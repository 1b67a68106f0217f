// Prints the compressed download size of each page. `--check` fails when the start page exceeds its limit.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { buildApp, checkNode, installPackages, root } from './prepare.mjs';

checkNode();
installPackages();
await buildApp();

const limit = 160;
const dist = join(root, 'dist');
const manifest = JSON.parse(readFileSync(join(dist, 'manifest.json'), 'utf8'));
const sizes = new Map();

function sizeOf(file) {
  if (!sizes.has(file)) sizes.set(file, brotliCompressSync(readFileSync(join(dist, file))).length / 1024);
  return sizes.get(file);
}

/** Scripts and styles of an entry with all its static imports. */
function filesOf(key, files = new Set(), seen = new Set()) {
  const part = manifest[key];
  if (!part || seen.has(key)) return files;
  seen.add(key);
  files.add(part.file);
  for (const style of part.css ?? []) files.add(style);
  for (const each of part.imports ?? []) filesOf(each, files, seen);
  return files;
}

const total = (files) => [...files].reduce((sum, file) => sum + sizeOf(file), 0);
const entry = Object.keys(manifest).find((key) => manifest[key].isEntry);
const rest = Object.keys(manifest).find((key) => manifest[key].name === 'start');
const start = filesOf(rest, filesOf(entry));

const pages = Object.keys(manifest).filter((key) => /(Page|View|Frame)\.tsx$/.test(key));
const rows = pages.map((key) => [key.replace(/^src\//, ''), total([...filesOf(key)].filter((file) => !start.has(file)))]);
rows.sort(([, a], [, b]) => b - a);

console.log(`${total(start).toFixed(1).padStart(7)} KB  start page, all of its script and style`);
for (const [name, size] of rows) console.log(`${`+${size.toFixed(1)}`.padStart(7)} KB  ${name}`);

if (process.argv.includes('--check') && total(start) > limit) {
  console.error(`The start page may need at most ${limit} KB. Load new code later, with \`import()\`. If all of it is needed at the start,
raise the limit in scripts/size.mjs: on a slow network (1.6 Mbit/s), ten more KB take 50 ms.`);
  process.exit(1);
}
