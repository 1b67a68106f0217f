import { Failure } from './failure';
import type { Fields } from './fields';

const maxPageSize = 100;

/** Names of the query parameters for page number and size, and the default size. */
interface Paging {
  readonly number: string;
  readonly size: string;
  readonly usualSize: number;
}

/** Returns the requested page of a sorted list; empty past the end. */
export function page<Item>(items: readonly Item[], query: Fields, { number, size, usualSize }: Paging): { page: object; result: Item[] } {
  const pageNumber = query.maybe(number, query.integer) ?? 1;
  const pageSize = query.maybe(size, query.integer) ?? usualSize;
  if (pageNumber < 1) throw Failure.field(number, 'invalid_value');
  if (pageSize < 1 || pageSize > maxPageSize) throw Failure.field(size, 'min_max_restriction', { min: '1', max: String(maxPageSize) });
  const start = (pageNumber - 1) * pageSize;
  return { page: { pageNumber, pageSize, total: items.length }, result: items.slice(start, start + pageSize) };
}
