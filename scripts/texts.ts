// Sorts the catalogues and lists missing texts: `npm run texts`.
import { writeFileSync } from 'node:fs';
import { catalogueFile, catalogueNames, missingTexts, readCatalogue } from './catalogues.ts';

for (const name of catalogueNames()) {
  const sorted = Object.entries(readCatalogue(name)).sort(([a], [b]) => (a < b ? -1 : 1));
  writeFileSync(catalogueFile(name), `${JSON.stringify(Object.fromEntries(sorted), null, 1)}\n`);
}
const missing = missingTexts();
console.log(missing.length === 0 ? 'Every text exists in every language.' : missing.join('\n'));
process.exit(missing.length === 0 ? 0 : 1);
