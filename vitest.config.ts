import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{src,sandbox,scripts}/**/*.test.{ts,tsx}'],
    environment: 'node',
    pool: 'threads',
    isolate: true,
    // Machines that are busy with more take their time.
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
});
