import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { accessSync, constants, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
const stamps = join(root, 'node_modules', '.stamps');

const readStamp = (name) => (existsSync(join(stamps, name)) ? readFileSync(join(stamps, name), 'utf8') : '');

function writeStamp(name, value) {
  mkdirSync(stamps, { recursive: true });
  writeFileSync(join(stamps, name), value);
}

/** Runs one of the project's programs and exits when it fails. */
export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

/** Path of the script behind a package's command. Run it with this Node, so that no shell is needed. */
export function binary(name, packageName = name) {
  const folder = join(root, 'node_modules', packageName);
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  return join(folder, typeof bin === 'string' ? bin : bin[name]);
}

export function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  console.error(`QRV needs Node 20.19, 22.12 or newer; this is ${process.versions.node}.`);
  process.exit(1);
}

const packagesIn = (lockFile) => JSON.parse(readFileSync(join(root, lockFile), 'utf8')).packages;

// Otherwise the report looks up the names of all connected hosts.
process.report.excludeNetwork = true;
/** Two kinds of Linux: containers often have the other one than the machine whose folder they share. */
const ownLibc = process.report.getReport().header.glibcVersionRuntime ? 'glibc' : 'musl';

/** Most optional packages are binaries for one platform: those for this one are required. */
const isNeeded = ({ optional, os, cpu, libc = [ownLibc] }) =>
  !optional || (os?.includes(process.platform) && cpu?.includes(process.arch) && libc.includes(ownLibc));

function areInstalled() {
  const kept = join('node_modules', '.package-lock.json');
  if (!existsSync(join(root, kept))) return false;
  const installed = packagesIn(kept);
  return Object.entries(packagesIn('package-lock.json'))
    .filter(([path, wanted]) => path !== '' && isNeeded(wanted))
    .every(([path, { version }]) => installed[path]?.version === version && existsSync(join(root, path, 'package.json')));
}

/** npm's cache folder, or a temporary one if the home folder is not writable. */
function packageCache() {
  const usual = process.env.npm_config_cache;
  try {
    if (usual) {
      mkdirSync(usual, { recursive: true });
      accessSync(usual, constants.W_OK);
    }
    return usual;
  } catch {
    return join(tmpdir(), 'npm-cache');
  }
}

/** Installs the packages when some are missing or outdated. */
export function installPackages() {
  if (root.includes('#')) {
    console.error(`QRV cannot be built in a folder with # in its path. Please rename or move ${root}`);
    process.exit(1);
  }
  if (areInstalled()) return;
  console.log('Installing packages …');
  run('npm ci --include=dev --no-audit --no-fund --loglevel=error', [], {
    shell: true,
    env: { ...process.env, npm_config_cache: packageCache() },
  });
}

function* filesBelow(path) {
  if (!existsSync(path)) return;
  if (statSync(path).isFile()) return void (yield path);
  for (const entry of readdirSync(path).sort()) yield* filesBelow(join(path, entry));
}

/** An ended start may have had this process's own id: in containers, ids repeat. */
function isRunning(processId) {
  try {
    return processId !== process.pid && process.kill(processId, 0);
  } catch ({ code }) {
    return code !== 'ESRCH';
  }
}

/** Waits while another start builds the app in the same folder. */
async function lockBuild() {
  mkdirSync(stamps, { recursive: true });
  const lock = join(stamps, 'building');
  for (let isTold = false; ; isTold = true) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' });
      return () => rmSync(lock, { force: true });
    } catch ({ code }) {
      if (code !== 'EEXIST') return () => undefined;
    }
    if (isRunning(Number(existsSync(lock) && readFileSync(lock, 'utf8')))) {
      // After a crash, another program may have the id of the ended start.
      if (!isTold) console.log(`Waiting until another start has built the app. If there is none, delete ${lock}`);
      await pause(200);
    } else rmSync(lock, { force: true });
  }
}

/** Builds the app when one of its sources has changed. */
export async function buildApp() {
  const unlock = await lockBuild();
  // A failed or interrupted build ends the process.
  process.once('exit', unlock);
  buildChanged();
  process.off('exit', unlock);
  unlock();
}

function buildChanged() {
  const hash = createHash('sha256');
  const settingFiles = readdirSync(root).filter((name) => /^(\.env|package)/.test(name));
  for (const part of ['src', 'assets', 'public', 'scripts', ...settingFiles, 'index.html', 'vite.config.ts']) {
    for (const file of filesBelow(join(root, part))) {
      const { size, mtimeMs } = statSync(file);
      hash.update(`${file} ${size} ${mtimeMs}\n`);
    }
  }
  const settings = Object.entries(process.env).filter(([name]) => /^(VITE_|APPLICATION_TYPE$)/.test(name));
  hash.update(JSON.stringify(settings.sort()));
  const wanted = hash.digest('hex');
  if (readStamp('build') === wanted && existsSync(join(root, 'dist', 'index.html'))) return;
  console.log('Building the app …');
  run(process.execPath, [binary('vite'), 'build', '--logLevel', 'warn']);
  // Finder adds it to the folders that it shows, and the build copies all of `public/`.
  rmSync(join(root, 'dist', '.DS_Store'), { force: true });
  writeStamp('build', wanted);
}

const isFree = (port, host) =>
  new Promise((resolve) => {
    const server = createServer();
    server.once('error', ({ code }) => {
      // Windows also refuses ports that it keeps for virtual machines: the next one may be free.
      if (code === 'EACCES' && port < 1024) {
        console.error(`You are not allowed to use port ${port}. Please choose one from 1024, for example PORT=5273.`);
        process.exit(1);
      }
      // The machine does not support this address family, so the port is free there.
      resolve(code === 'EADDRNOTAVAIL' || code === 'EAFNOSUPPORT');
    });
    server.listen(port, host, () => server.close(() => resolve(true)));
  });

/** Browsers refuse some ports, such as 6000, and so does `fetch`, at once. Windows needs seconds to find out that nothing listens. */
const isAllowed = (port) =>
  fetch(`http://localhost:${port}`, { signal: AbortSignal.timeout(100) }).catch(({ cause }) => cause?.message !== 'bad port');

/** Returns the wanted port or the next free one. Checks IPv4 and IPv6, because `localhost` may mean either. */
export async function freePort(wanted) {
  const last = Math.min(wanted + 99, 65_535);
  for (let port = wanted; port <= last; port++)
    if ((await isFree(port, '127.0.0.1')) && (await isFree(port, '::1')) && (await isAllowed(port))) return port;
  console.error(`All ports from ${wanted} to ${last} are taken.`);
  process.exit(1);
}

/** Starts the sandbox broker as a child process. It sends a message when it listens, and exits with `portTaken` if it cannot. */
export function startSandbox(env) {
  return spawn(process.execPath, ['--import', 'tsx', 'sandbox/main.ts'], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
    env: { ...process.env, ...env },
  });
}

export async function answers(url, seconds = 30) {
  for (let i = 0; i < seconds * 20; i++) {
    try {
      if ((await fetch(url)).ok) return;
    } catch {
      // Not started yet.
    }
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  throw new Error(`${url} does not answer`);
}
