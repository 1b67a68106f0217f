import { defineConfig } from 'vitest/config';

export default defineConfig({
  cacheDir: '../node_modules/.vitest',
  test: {
    root: import.meta.dirname,
    include: ['**/*.journey.ts'],
    environment: 'node',
    pool: 'forks',
    // Each journey file has a browser and a sandbox of its own.
    maxWorkers: 4,
    // Each step has a shorter limit of its own: a long journey on a slow machine is no failure.
    testTimeout: 240_000,
    // The browser itself drops something now and then. What the app does wrong fails twice, and the report names both.
    retry: 1,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 45_000 } },
  },
});
