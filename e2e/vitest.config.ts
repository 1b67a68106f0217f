import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  cacheDir: '../node_modules/.vitest',
  test: {
    root: import.meta.dirname,
    include: ['**/*.journey.ts'],
    environment: 'node',
    pool: 'forks',
    // Each journey file has its own browser and sandbox, which need about two cores: with more of them, steps run into their limits.
    maxWorkers: Math.ceil(availableParallelism() / 2),
    // Each step has a shorter limit, so that a long journey on a slow machine does not fail.
    testTimeout: 240_000,
    // The browser itself fails now and then. Faults of the app fail twice, and the report shows both.
    retry: 1,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 45_000 } },
  },
});
