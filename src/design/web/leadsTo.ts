import { urlOf } from '../../core/routing/urlOf';

/** Whether a page of the web is the wanted one, or lies below it: the same origin, the same beginning of path and query. */
export function leadsTo(address: string, wanted: string): boolean {
  const [at, to] = [urlOf(address), urlOf(wanted)];
  if (!at || !to) return false;
  return at.origin !== 'null' && at.origin === to.origin && (at.pathname + at.search).startsWith(to.pathname + to.search);
}
