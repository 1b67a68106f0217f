import type { CatalogueTexts } from './texts';

const addresses = import.meta.glob<string>('./messages/*.json', { query: '?url', import: 'default', eager: true });
const timeLimit = 15_000;
const asked = new Map<string, Promise<CatalogueTexts>>();

async function load(name: string): Promise<CatalogueTexts> {
  // Browsers without time limits are told in their language that they are too old.
  const signal = AbortSignal.timeout?.(timeLimit);
  const response = await fetch(addresses[`./messages/${name}.json`] ?? '', { signal });
  if (!response.ok) throw new Error(`The catalogue ${name} cannot be loaded: ${response.status}`);
  return response.json();
}

/** Loads the language that will most likely be used, before the app has started. */
export function prefetchCatalogue(name: string): void {
  const texts = load(name);
  asked.set(name, texts);
  texts.catch(() => asked.delete(name));
}

/** Catalogues are separate files: an unused language costs nothing. */
export function fetchCatalogue(name: string): Promise<CatalogueTexts> {
  const texts = asked.get(name) ?? load(name);
  asked.delete(name);
  return texts;
}
