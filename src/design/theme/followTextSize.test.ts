import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

/** Rendered at one size and saved as an image. */
const pictures = /TradePicture/;

it('all text scales with the browser’s font size', () => {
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
