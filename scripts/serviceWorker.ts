import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const source = new URL('../src/app/serviceWorker.js', import.meta.url);

/** Writes `sw.js` with the names of everything that the app needs without a network. */
export function serviceWorker(): Plugin {
  return {
    name: 'service-worker',
    apply: 'build',
    generateBundle(_, bundle) {
      const files = Object.keys(bundle)
        .filter((name) => /\.(js|css)$/.test(name) || /latin-wght.*\.woff2$/.test(name) || /\/en-.*\.json$/.test(name))
        .filter((name) => !/latin-ext/.test(name))
        .map((name) => `/${name}`)
        .sort();
      const precache = ['/', '/manifest.webmanifest', '/icon.svg', ...files];
      const version = createHash('sha256').update(precache.join()).update(readFileSync('index.html')).digest('hex').slice(0, 12);
      const code = readFileSync(source, 'utf8').replace('__VERSION__', version).replace("['__FILES__']", JSON.stringify(precache));
      this.emitFile({ type: 'asset', fileName: 'sw.js', source: code });
    },
  };
}
