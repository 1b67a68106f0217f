import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { build, type Plugin, type Rolldown } from 'vite';

const source = fileURLToPath(new URL('../src/app/serviceWorker/serviceWorker.ts', import.meta.url));

/** Bundles the service worker into one script with the list of files to cache. */
export async function compileServiceWorker(files: readonly string[], version: string): Promise<string> {
  const result = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    define: { __FILES__: JSON.stringify(files), __VERSION__: JSON.stringify(version) },
    build: { write: false, target: 'es2022', modulePreload: false, rolldownOptions: { input: source, output: { format: 'iife' } } },
  });
  const { output } = (Array.isArray(result) ? result[0] : result) as Rolldown.RolldownOutput;
  return output[0].code;
}

/** Writes `sw.js`, which caches everything that the app needs offline. */
export function serviceWorker(): Plugin {
  return {
    name: 'service-worker',
    apply: 'build',
    async generateBundle(_, bundle) {
      const files = Object.entries(bundle)
        // Some lazily loaded modules have no code, and the worker takes an empty response for a fault.
        .filter(([, file]) => (file.type === 'chunk' ? file.code : file.source).length > 0)
        .map(([name]) => name)
        .filter((name) => /\.(js|css)$/.test(name) || /latin-wght.*\.woff2$/.test(name) || /^assets\/.*\.json$/.test(name))
        .filter((name) => !/latin-ext/.test(name))
        .map((name) => `/${name}`)
        .sort();
      const precache = ['/', '/theme.js', '/manifest.webmanifest', '/icon.svg', ...files];
      const version = createHash('sha256')
        .update(precache.join())
        .update(readFileSync('index.html'))
        .update(readFileSync('public/theme.js'))
        .digest('hex')
        .slice(0, 12);
      this.emitFile({ type: 'asset', fileName: 'sw.js', source: await compileServiceWorker(precache, version) });
    },
  };
}
