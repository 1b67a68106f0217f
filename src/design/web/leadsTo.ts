import { urlOf } from '../../core/routing/urlOf';

/** Same origin, and path and query start alike. */
const isWithin = (at: URL, to: URL): boolean =>
  at.origin !== 'null' && at.origin === to.origin && (at.pathname + at.search).startsWith(to.pathname + to.search);

/**
 * Whether an address equals `wanted` or is below it. For pages that were opened below it, such as a payment page on a site whose
 * root is `wanted`, only `wanted` itself counts, with any query.
 */
export function leadsTo(address: string, wanted: string, opened = ''): boolean {
  const [at, to, start] = [urlOf(address), urlOf(wanted), urlOf(opened)];
  if (!at || !to || !isWithin(at, to)) return false;
  return !start || !isWithin(start, to) || (at.pathname === to.pathname && at.href !== start.href);
}
