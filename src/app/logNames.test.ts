import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

it('docs/log-names.md lists the state holders whose tag differs from their class', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /Holder\.ts$/.test(file));
  const rows = files.flatMap((file) => {
    const code = readFileSync(join('src', file), 'utf8');
    const [holder, tag] = [/class (\w+Holder) extends/.exec(code)?.[1], /protected readonly name = '(\w+)'/.exec(code)?.[1]];
    return holder === tag ? [] : [`| \`${tag}\` | \`${holder}\` |`];
  });
  expect(readFileSync('docs/log-names.md', 'utf8').match(/^\| `.*/gm)).toEqual(rows.sort());
});
