import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import type { Readable } from 'node:stream';
import { vi } from 'vitest';

/** `setpriv` also ends the program when this process is killed. */
const start = (program: string, args: readonly string[], env: NodeJS.ProcessEnv = {}): ChildProcess =>
  spawn('setpriv', ['--pdeathsig', 'TERM', program, ...args], {
    env: { ...process.env, ...env },
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });

async function end(program: ChildProcess): Promise<void> {
  if (program.exitCode !== null || program.signalCode !== null) return;
  const isOver = once(program, 'exit');
  program.kill();
  await isOver;
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  await once(server, 'close');
  return port;
}

/** Starts WebKit's driver with a display of its own. The browser ends with its display. */
export async function startDriver(): Promise<{ readonly url: string; readonly close: () => Promise<void> }> {
  // Xvfb chooses a free display and writes its number to this pipe.
  const display = start('Xvfb', ['-displayfd', '3', '-screen', '0', '1000x1100x24', '-nolisten', 'tcp']);
  const [number] = (await once(display.stdio[3] as Readable, 'data')) as [Buffer];
  const port = await freePort();
  const driver = start('WebKitWebDriver', [`--port=${port}`], {
    DISPLAY: `:${String(number).trim()}`,
    XDG_CONFIG_HOME: import.meta.dirname,
    // The language of the pages. Without it, they would have that of the computer.
    LC_ALL: 'C.UTF-8',
  });
  const url = `http://127.0.0.1:${port}`;
  await vi.waitFor(() => fetch(`${url}/status`), { timeout: 30_000 });
  return {
    url,
    close: async () => {
      await end(driver);
      await end(display);
    },
  };
}
