import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';

/** A copy of the built app. `configure` replaces parts of its `app_config.json`; each of them has to be there. */
export function useConfiguredApp() {
  const folder = mkdtempSync(join(tmpdir(), 'qrv-configured-'));
  cpSync('dist', folder, { recursive: true, filter: (path) => !path.endsWith('.br') });
  afterAll(() => rmSync(folder, { recursive: true }));
  return {
    folder,
    configure(parts: readonly (readonly [part: string, instead: string])[]) {
      const assets = join(folder, 'assets');
      const found = readdirSync(assets).map((name) => join(assets, name));
      const file = found.find((path) => path.endsWith('.js') && readFileSync(path, 'utf8').includes('apiModel:{domains:['));
      if (!file) throw new Error('The app contains no configuration');
      let text = readFileSync(file, 'utf8');
      for (const [part, instead] of parts) {
        if (!text.includes(part)) throw new Error(`The configuration has no ${part}`);
        text = text.replace(part, instead);
      }
      writeFileSync(file, text);
    },
  };
}
