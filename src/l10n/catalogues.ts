import { AppException } from '../core/failures';
import type { CatalogueTexts } from './texts';

const addresses = import.meta.glob<string>('./messages/*.json', { query: '?url', import: 'default', eager: true });

/** Catalogues are files beside the app: a language costs nothing until it is used. */
export async function fetchCatalogue(name: string): Promise<CatalogueTexts> {
  const response = await fetch(addresses[`./messages/${name}.json`] ?? '');
  if (!response.ok) throw new AppException({ data: { catalogue: name, status: response.status } });
  return response.json();
}
