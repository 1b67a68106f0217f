import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import type { Plugin } from 'vite';

const pack = promisify(brotliCompress);

/** What everybody waits for at the first start lies packed as small as it gets: that takes too long for a server to do when asked. */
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
