import type { Navigation } from '../../core/routing/navigation';
import type { ContactValues } from './contactForm';

/** What is not known of it is left to the page. */
type Handed = { readonly [Name in keyof ContactValues]?: ContactValues[Name] | undefined };

/**
 * Opens a page with the contact already typed. It goes from page to page in memory: an address stands in the browser's
 * history and in the logs of servers. Only a link from outside brings one in its address.
 */
export const pushWithContact = ({ push }: Pick<Navigation, 'push'>, location: string, contact: Handed): void =>
  void push(location, { contact });

export function handedContact(extra: unknown): Handed {
  return typeof extra === 'object' && extra !== null && 'contact' in extra ? (extra.contact as Handed) : {};
}
