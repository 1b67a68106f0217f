import { isObject } from '../../core/wire/json';
import { structures } from '../../platform/configuration/remoteDefaults';
import type { ChatVisitor } from './chatVisitor';

interface LiveChat {
  /** Address of the chat service. */
  readonly address: string;
  readonly licence: string;
  /** Support groups by language. */
  readonly groups: unknown;
}

/** Address of the chat in the user's language, else in English. */
export function liveChatAddress({ address, licence, groups }: LiveChat, language: string, { name, email }: ChatVisitor): string {
  const known: Readonly<Record<string, unknown>> = isObject(groups) && Object.keys(groups).length > 0 ? groups : structures.livechat_groups;
  const url = new URL(address, location.origin);
  const query = { license_id: licence, group: String(known[language] ?? known.en ?? '0'), name, email };
  url.search = Object.entries(query)
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&');
  return url.href;
}
