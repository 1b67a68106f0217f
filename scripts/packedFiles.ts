import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import type { Plugin } from 'vite';

const pack = promisify(brotliCompress);

/** Compresses the files of the first start at the highest level, which is too slow to do per request. */
export function packedFiles(): Plugin {
  return {
    name: 'packed-files',
    apply: 'build',
    async writeBundle({ dir = '' }, bundle) {
      const files = Object.keys(bundle).filter((name) => /^assets\/(.*\.json|(first|start)-.*\.(js|css))$/.test(name));
      await Promise.all(files.map(async (name) => writeFile(join(dir, `${name}.br`), await pack(await readFile(join(dir, name))))));
    },
  };
}
