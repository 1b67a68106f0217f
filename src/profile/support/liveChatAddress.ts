import { isObject } from '../../core/wire/json';
import type { ChatVisitor } from './chatVisitor';

interface LiveChat {
  /** Where the chat service opens a chat. */
  readonly address: string;
  readonly licence: string;
  /** Numbers of those who answer, by language. */
  readonly groups: unknown;
}

/** The page on which somebody answers who speaks the client's language, else English. */
export function liveChatAddress({ address, licence, groups }: LiveChat, language: string, { name, email }: ChatVisitor): string {
  const known = isObject(groups) ? groups : {};
  const url = new URL(address, location.origin);
  const query = { license_id: licence, group: String(known[language] ?? known.en ?? '0'), name, email };
  url.search = Object.entries(query)
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&');
  return url.href;
}
