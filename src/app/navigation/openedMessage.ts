import type { AppNavigation } from './history';

/** The message of the phone whose press has opened the app. Its id stands in the address, and nobody else needs it there. */
export function takeOpenedMessage({ history, replace }: Pick<AppNavigation, 'history' | 'replace'>): string | undefined {
  const { hash, pathname, search } = history.location;
  const id = new URLSearchParams(hash.slice(1)).get('message');
  if (id === null) return undefined;
  replace(pathname + search);
  return id;
}
