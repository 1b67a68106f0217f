import { startSandbox } from './server';

const { env } = process;
const words = (text = ''): readonly string[] => text.split(/[\s,]+/).filter(Boolean);

const sandbox = await startSandbox({
  port: Number(env.SANDBOX_PORT ?? 5180),
  host: env.SANDBOX_HOST ?? '127.0.0.1',
  app: env.SANDBOX_APP,
  names: words(env.SANDBOX_NAMES),
  services: words(env.SANDBOX_SERVICES),
  state: env.SANDBOX_STATE || undefined,
  settings: {
    seed: Number(env.SANDBOX_SEED ?? 1),
    alwaysOpen: env.SANDBOX_ALWAYS_OPEN !== '0',
    speed: Number(env.SANDBOX_SPEED ?? 1),
  },
});
if (!env.SANDBOX_QUIET) console.log(`Sandbox broker: ${sandbox.url}/sandbox/`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void sandbox.close().then(() => process.exit(0)));
}
