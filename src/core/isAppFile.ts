/**
 * Whether this is the app's file. Some servers answer a missing one with the app's page, or everything with a page about their maintenance.
 * Browsers use only scripts and styles that the server calls so, and styles without a type.
 */
export function isAppFile(path: string, { ok, headers }: Response): boolean {
  const type = headers.get('content-type') ?? '';
  if (path.endsWith('.js')) return ok && /script/i.test(type);
  return ok && (path.endsWith('.css') ? /css|^$/i.test(type) : !type.startsWith('text/html'));
}
