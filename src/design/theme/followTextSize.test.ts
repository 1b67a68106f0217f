import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

/** Drawn in one size and saved as it is. */
const pictures = /TradePicture/;

it('lets every text follow the size that somebody reads with', () => {
  const sheets = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.css') && !pictures.test(file));
  const fixed = sheets.flatMap((file) =>
    [...readFileSync(`src/${file}`, 'utf8').matchAll(/font(-size)?: [^;]*\dpx[^;]*;/g)]
      .map(([text]) => text)
      .filter((text) => !text.includes('rem'))
      .map((text) => `${file} ${text}`),
  );
  expect(sheets.length).toBeGreaterThan(50);
  expect(fixed).toEqual([]);
});
