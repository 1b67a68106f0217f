import { sendNotification } from 'web-push';
import { startSandbox } from './server';

const { env } = process;
const words = (text = ''): readonly string[] => text.split(/[\s,]+/).filter(Boolean);

/** Reports a typo at the start instead of as an endless wait. */
function positive(name: string, usual: number): number {
  const value = Number(env[name] || usual);
  if (value > 0 && value < Infinity) return value;
  console.error(`${name} must be a number above 0, not ${env[name]}.`);
  process.exit(1);
}

/** The caller then tries another port. */
const portTaken = 98;

const sandbox = await startSandbox({
  port: positive('SANDBOX_PORT', 5180),
  host: env.SANDBOX_HOST ?? '127.0.0.1',
  app: env.SANDBOX_APP,
  names: words(env.SANDBOX_NAMES),
  services: words(env.SANDBOX_SERVICES),
  state: env.SANDBOX_STATE || undefined,
  sendWebPush: env.SANDBOX_PUSH === '1' ? sendNotification : undefined,
  settings: {
    seed: positive('SANDBOX_SEED', 1),
    alwaysOpen: env.SANDBOX_ALWAYS_OPEN !== '0',
    speed: positive('SANDBOX_SPEED', 1),
  },
}).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error;
  if (!env.SANDBOX_QUIET) console.error(error.message);
  process.exit(portTaken);
});
process.send?.('listening');
// Otherwise the connection to the caller would keep the process alive.
process.channel?.unref();
if (!env.SANDBOX_QUIET) console.log(`Sandbox broker: ${sandbox.url}/sandbox/`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void sandbox.close().then(() => process.exit(0)));
}
