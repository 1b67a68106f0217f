import type { AppNavigation } from './appNavigation';

/** The message of the phone whose press has opened the app. It stands in the address, and nobody else needs it there. */
export function takeOpenedMessage({ history, replace }: Pick<AppNavigation, 'history' | 'replace'>) {
  const { hash, pathname, search } = history.location;
  const given = new URLSearchParams(hash.slice(1));
  if (!given.has('message')) return undefined;
  replace(pathname + search);
  return { id: given.get('message') || undefined, link: given.get('link') || undefined };
}
