import { readdirSync, readFileSync } from 'node:fs';

const root = new URL('../', import.meta.url);
const messages = new URL('src/l10n/messages/', root);

/** Finder adds a file of its own to the folders that it shows. */
export const catalogueNames = (): readonly string[] =>
  readdirSync(messages).flatMap((file) => (file.endsWith('.json') ? file.replace('.json', '') : []));
export const catalogueFile = (name: string): URL => new URL(`${name}.json`, messages);
export const readCatalogue = (name: string): Readonly<Record<string, string>> => JSON.parse(readFileSync(catalogueFile(name), 'utf8'));

/** Failures name their text by a plain string that the compiler does not check: `l10NKey: '…'` and `as(Failure, '…')`. */
function keysInCode(): readonly (readonly [key: string, file: string])[] {
  const files = readdirSync(new URL('src/', root), { recursive: true, encoding: 'utf8' });
  return files
    .filter((file) => /\.tsx?$/.test(file) && !file.includes('.test.'))
    .flatMap((file) =>
      [...readFileSync(new URL(`src/${file}`, root), 'utf8').matchAll(/(?:l10NKey: |\bas\(\s*\w+,\s*)'(\w+)'/g)].map(
        ([, key = '']) => [key, file] as const,
      ),
    );
}

/** Keys used in the code or present in the English catalogue that another catalogue lacks. */
export function missingTexts(): readonly string[] {
  const english = readCatalogue('en');
  const inCode = keysInCode().filter(([key]) => !(key in english));
  const untold = catalogueNames().flatMap((name) => {
    const catalogue = readCatalogue(name);
    return Object.keys(english).flatMap((key) => (key in catalogue ? [] : [`${name}: ${key}`]));
  });
  return [...inCode.map(([key, file]) => `en: ${key}, named in ${file}`), ...untold];
}
