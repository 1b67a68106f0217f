// Starts the app beside its sandbox broker, on one address. `--dev` shows changes at once, `--port N` picks the port.

import { spawn } from 'node:child_process';
import { answers, binary, buildApp, checkNode, freePort, installPackages, root, startSandbox } from './prepare.mjs';

checkNode();
installPackages();

const isDev = process.argv.includes('--dev');
const wanted = Number(process.argv[process.argv.indexOf('--port') + 1]) || Number(process.env.PORT) || 5173;
const port = await freePort(wanted);
const address = `http://localhost:${port}`;
const children = [];

function end(code) {
  for (const child of children) child.kill('SIGTERM');
  process.exit(code);
}
process.on('SIGINT', () => end(0));
process.on('SIGTERM', () => end(0));

function follow(child) {
  children.push(child);
  child.on('exit', (code) => end(code ?? 1));
}

if (isDev) {
  const sandboxPort = await freePort(port + 1);
  follow(startSandbox({ SANDBOX_PORT: String(sandboxPort), SANDBOX_QUIET: '1' }));
  await answers(`http://127.0.0.1:${sandboxPort}/api/ping`);
  follow(
    spawn(
      process.execPath,
      [binary('vite'), '--port', String(port), '--strictPort', '--bypass-lock', '--host', 'localhost', '--logLevel', 'warn'],
      {
        cwd: root,
        stdio: ['ignore', 'inherit', 'inherit'],
        env: { ...process.env, SANDBOX_URL: `http://127.0.0.1:${sandboxPort}`, VITE_CACHE: `node_modules/.vite/${port}` },
      },
    ),
  );
} else {
  buildApp();
  follow(
    startSandbox({
      SANDBOX_PORT: String(port),
      SANDBOX_HOST: process.env.SANDBOX_HOST ?? 'localhost',
      SANDBOX_APP: 'dist',
      SANDBOX_QUIET: '1',
    }),
  );
}

await answers(`${address}/api/ping`);
console.log(`
  QRV            ${address}
  Sign in with   alex@example.com or +44 7700900123, password Secret123
  Console        ${address}/sandbox/   (codes, messages, switches)

  Ctrl-C ends it.
`);
