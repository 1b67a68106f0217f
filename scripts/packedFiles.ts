import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';
import type { Plugin } from 'vite';

const pack = promisify(brotliCompress);

const text = /\.(html|js|css|json|svg|webmanifest|txt)$/;
/** The files of the first start are compressed at the highest level: it takes twice as long and saves another two percent. */
const first = /^(index\.html|assets\/(.*\.json|(first|start)-.*\.(js|css)))$/;

/** Writes a compressed copy of each text file: web servers that look for them compress none of the others. */
export function packedFiles(): Plugin {
  return {
    name: 'packed-files',
    apply: 'build',
    writeBundle: {
      order: 'post',
      sequential: true,
      async handler({ dir = '' }) {
        const names = (await readdir(dir, { recursive: true })).map((name) => name.replaceAll('\\', '/'));
        await Promise.all(
          names
            .filter((name) => text.test(name))
            .map(async (name) => {
              const params = { [constants.BROTLI_PARAM_QUALITY]: first.test(name) ? 11 : 10 };
              await writeFile(join(dir, `${name}.br`), await pack(await readFile(join(dir, name)), { params }));
            }),
        );
      },
    },
  };
}
