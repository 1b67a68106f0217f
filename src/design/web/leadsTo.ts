/** Whether a page of the web is the wanted one, or lies below it: the same origin, the same beginning of path and query. */
export function leadsTo(address: string, wanted: string): boolean {
  if (!URL.canParse(address) || !URL.canParse(wanted)) return false;
  const [at, to] = [new URL(address), new URL(wanted)];
  return at.origin !== 'null' && at.origin === to.origin && (at.pathname + at.search).startsWith(to.pathname + to.search);
}
