import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{src,sandbox,scripts}/**/*.test.{ts,tsx}'],
    environment: 'node',
    pool: 'threads',
    isolate: true,
  },
});
