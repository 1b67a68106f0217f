import type { AppNavigation } from './appNavigation';

/** The notification that opened the app. It is removed from the address. */
export function takeOpenedMessage({ history, replace }: Pick<AppNavigation, 'history' | 'replace'>) {
  const { hash, pathname, search } = history.location;
  const given = new URLSearchParams(hash.slice(1));
  if (!given.has('message')) return undefined;
  replace(pathname + search);
  return { id: given.get('message') || undefined, link: given.get('link') || undefined };
}
