import type { NamedStore } from '../../backend/storage/namedStores';
import { optionalText, required } from '../../core/wire/json';

/** Name and address for the support chat. */
export interface ChatVisitor {
  readonly name: string;
  readonly email: string;
}

const key = 'chat_user';

/** Last input of this user. Never that of another one. */
export const readVisitor = (store: Pick<NamedStore, 'read'>, userId = ''): Promise<ChatVisitor | undefined> =>
  store.read(key, (value) => {
    const { visitorName, visitorEmail, userId: owner } = required(value, 'map', key);
    if (owner !== userId) return undefined;
    return { name: optionalText(visitorName) ?? '', email: optionalText(visitorEmail) ?? '' };
  });

export const keepVisitor = (store: Pick<NamedStore, 'write'>, { name, email }: ChatVisitor, userId = ''): Promise<void> =>
  store.write(key, { visitorName: name, visitorEmail: email, userId });
