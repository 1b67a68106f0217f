/**
 * Whether this is the app's file. Some servers answer a missing one with the app's page, or everything with a page about their maintenance.
 * Browsers run only scripts that the server calls so.
 */
export function isAppFile(path: string, { ok, headers }: Response): boolean {
  const type = headers.get('content-type') ?? '';
  return ok && (path.endsWith('.js') ? /script/i.test(type) : !type.startsWith('text/html'));
}
