import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{src,sandbox,scripts}/**/*.test.{ts,tsx}'],
    environment: 'node',
    pool: 'threads',
    isolate: true,
    // Busy machines are slow.
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
});
