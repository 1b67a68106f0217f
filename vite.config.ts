import react from '@vitejs/plugin-react';
import { defaultClientConditions, defineConfig } from 'vite';
import brokerPaths from './assets/config/brokerPaths.json' with { type: 'json' };
import { inlineIcon } from './scripts/inlineIcon.ts';
import { missingSettings } from './scripts/missingSettings.ts';
import { packedFiles } from './scripts/packedFiles.ts';
import { serviceWorker } from './scripts/serviceWorker.ts';
import { projectRoot, sharedChunks } from './scripts/sharedChunks.ts';
import { startPreload } from './scripts/startPreload.ts';

const broker = process.env.SANDBOX_URL ?? 'http://127.0.0.1:5180';

export default defineConfig({
  // Two dev servers may run in parallel.
  cacheDir: process.env.VITE_CACHE ?? 'node_modules/.vite',
  plugins: [react(), missingSettings(), inlineIcon(), startPreload(), serviceWorker(), packedFiles(), projectRoot],
  define: {
    /** Brand of the build: 0 qrv, 1 tessan-cn, 2 vorlen. */
    'import.meta.env.APPLICATION_TYPE': JSON.stringify(process.env.APPLICATION_TYPE ?? '0'),
  },
  // Uses the packages' modern builds: rxjs becomes a quarter smaller.
  resolve: { conditions: ['es2015', ...defaultClientConditions] },
  server: {
    allowedHosts: process.env.SANDBOX_NAMES?.split(/[\s,]+/) ?? [],
    proxy: Object.fromEntries(brokerPaths.map((path) => [`^/${path}(-b)?/`, { target: broker, ws: true, changeOrigin: false }])),
    warmup: { clientFiles: ['src/main.ts'] },
  },
  build: {
    rolldownOptions: {
      checks: { pluginTimings: false },
      output: { codeSplitting: { includeDependenciesRecursively: false, groups: sharedChunks } },
    },
    // As the README says. Safari 16.4 is the first one that can scale pictures in a worker. On phones, CSS needs other prefixes.
    target: ['safari16.4', 'ios16.4', 'chrome111', 'firefox121'],
    manifest: 'manifest.json',
    /** Most packages ask for their licence text in every copy. */
    license: { fileName: 'licenses.md' },
    chunkSizeWarningLimit: 1000,
    reportCompressedSize: false,
  },
});
