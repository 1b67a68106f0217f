import { urlOf } from '../../core/routing/urlOf';

/** Whether an address equals `wanted` or is below it: same origin, and path and query start alike. */
export function leadsTo(address: string, wanted: string): boolean {
  const [at, to] = [urlOf(address), urlOf(wanted)];
  if (!at || !to) return false;
  return at.origin !== 'null' && at.origin === to.origin && (at.pathname + at.search).startsWith(to.pathname + to.search);
}
