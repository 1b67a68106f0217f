import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach } from 'vitest';

interface Releases {
  /** The app that the server has now. */
  readonly folder: string;
  /** Replaces it with a new version: all of its files have other names. */
  readonly release: () => void;
}

const reverse = (text: string): string => [...text].reverse().join('');
const nextName = (name: string): string =>
  name.replace(/-([\w-]{8})(\.\w+)$/, (_, hash: string, type: string) => `-${reverse(hash)}${type}`);

/** A copy of the built app on the server, in its first version at the start of each test. */
export function useReleases(): Releases {
  const folder = mkdtempSync(join(tmpdir(), 'qrv-release-'));
  const assets = join(folder, 'assets');

  const copy = (): void => {
    for (const name of readdirSync(folder)) rmSync(join(folder, name), { recursive: true });
    cpSync('dist', folder, { recursive: true, filter: (path) => !path.endsWith('.br') });
  };

  beforeEach(copy);
  afterAll(() => rmSync(folder, { recursive: true }));
  return {
    folder,
    release() {
      const names = new Set(readdirSync(assets));
      const rewrite = (path: string): void => {
        const text = readFileSync(path, 'utf8').replace(/[\w.$-]+-[\w-]{8}\.\w+/g, (name) => (names.has(name) ? nextName(name) : name));
        writeFileSync(path, text);
      };
      for (const name of names) {
        if (/\.(js|css)$/.test(name)) rewrite(join(assets, name));
        renameSync(join(assets, name), join(assets, nextName(name)));
      }
      rewrite(join(folder, 'index.html'));
      const worker = join(folder, 'sw.js');
      rewrite(worker);
      writeFileSync(worker, readFileSync(worker, 'utf8').replace(/\b[0-9a-f]{12}\b/g, reverse));
    },
  };
}
