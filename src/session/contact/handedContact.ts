import type { Navigation } from '../../core/routing/navigation';
import type { ContactValues } from './contactForm';

/** Unknown values are left to the page. */
type Handed = { readonly [Name in keyof ContactValues]?: ContactValues[Name] | undefined };

/**
 * Opens a page with the contact filled in. It is passed in memory, because addresses end up in the history and in server
 * logs. Only external links carry it in their address.
 */
export const pushWithContact = ({ push }: Pick<Navigation, 'push'>, location: string, contact: Handed): void =>
  void push(location, { contact });

export function handedContact(extra: unknown): Handed {
  return typeof extra === 'object' && extra !== null && 'contact' in extra ? (extra.contact as Handed) : {};
}
