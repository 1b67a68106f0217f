// Starts the app with its sandbox broker on one address. `--dev` enables hot reload, `--port N` sets the port.

import { spawn } from 'node:child_process';
import { isIPv4 } from 'node:net';
import { networkInterfaces } from 'node:os';
import { parseArgs } from 'node:util';
import { answers, binary, buildApp, checkNode, freePort, installPackages, root, startSandbox } from './prepare.mjs';

checkNode();
installPackages();

const { values } = parseArgs({ options: { dev: { type: 'boolean' }, port: { type: 'string' } } });
// The browser stores the built app and keeps opening it at its port, instead of other projects or of the dev server. Earlier versions
// of the app used 5173, Vite's usual port.
const wanted = Number(values.port || process.env.PORT || (values.dev ? 5373 : 5273));
if (!Number.isInteger(wanted) || wanted < 1 || wanted > 65_535) {
  console.error(`There is no port ${values.port || process.env.PORT}.`);
  process.exit(1);
}
const host = process.env.SANDBOX_HOST || 'localhost';
/** Where this machine reaches it. */
const name = isIPv4(host) && host !== '0.0.0.0' ? host : 'localhost';
/** Exit code of the sandbox. */
const portTaken = 98;
const running = new Set();
let outcome;

/** Exits after the last child, so that the port is free and the state is saved. */
function end(code) {
  if (outcome === undefined) for (const child of running) child.kill('SIGTERM');
  outcome ??= code;
  if (running.size === 0) process.exit(outcome);
}
process.on('SIGINT', () => end(0));
process.on('SIGTERM', () => end(0));
// Also when it stops waiting for them: otherwise they would keep running and hold the port.
process.on('exit', () => {
  for (const child of running) child.kill('SIGTERM');
});

// npm does not forward `kill`: without this check the server would keep running and hold the port.
const parent = process.ppid;
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid !== parent && end(0), 500).unref();

function follow(child) {
  running.add(child);
  child.on('exit', (code) => {
    running.delete(child);
    end(code ?? 1);
  });
}

/** Another start may take the same port in the same moment: then the next one is tried. Returns the port. */
async function openSandbox(from, env) {
  const port = await freePort(from);
  const child = startSandbox({ ...env, SANDBOX_PORT: String(port), SANDBOX_QUIET: '1' });
  running.add(child);
  const code = await new Promise((resolve) => {
    child.once('message', () => resolve('listening'));
    child.once('exit', resolve);
  });
  running.delete(child);
  if (code === 'listening') follow(child);
  else if (code === portTaken) return openSandbox(port + 1, env);
  else end(code ?? 1);
  return port;
}

let port;
if (values.dev) {
  port = await freePort(wanted);
  const sandboxPort = await openSandbox(port + 1, { SANDBOX_HOST: host });
  follow(
    spawn(
      process.execPath,
      [binary('vite'), '--port', String(port), '--strictPort', '--bypass-lock', '--host', host, '--logLevel', 'warn'],
      {
        cwd: root,
        stdio: ['ignore', 'inherit', 'inherit'],
        env: { ...process.env, SANDBOX_URL: `http://${name}:${sandboxPort}`, VITE_CACHE: `node_modules/.vite/${port}` },
      },
    ),
  );
  await answers(`http://${name}:${port}/api/ping`);
} else {
  await buildApp();
  port = await openSandbox(wanted, { SANDBOX_HOST: host, SANDBOX_APP: 'dist' });
}
const address = `http://${name}:${port}`;

/** URLs for phones in the same network, if the firewall allows them. */
const forPhones =
  host !== '0.0.0.0'
    ? []
    : Object.values(networkInterfaces())
        .flat()
        .filter(({ family, internal }) => family === 'IPv4' && !internal);

console.log(`
  QRV            ${address}${forPhones.map((phone) => `\n  On a phone     http://${phone.address}:${port}`).join('')}
  Sign in with   alex@example.com or +44 7700900123, password Secret123
  Console        ${address}/sandbox/   (codes, messages, switches)

  Ctrl-C ends it.
`);
