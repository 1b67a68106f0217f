import { Failure } from './failure';

const mostOnPage = 100;

/** One page of a list that is sorted already; past the end it is empty. */
export function page<Item>(items: readonly Item[], pageNumber: number, pageSize: number): { page: object; result: Item[] } {
  if (pageNumber < 1) throw Failure.field('pageNum', 'invalid_value');
  if (pageSize < 1 || pageSize > mostOnPage) throw Failure.field('pageSize', 'min_max_restriction', { min: '1', max: String(mostOnPage) });
  const start = (pageNumber - 1) * pageSize;
  return { page: { pageNumber, pageSize, total: items.length }, result: items.slice(start, start + pageSize) };
}
