import { required, requiredList } from '../../core/wire/json';
import type { NamedStore } from './namedStores';

const keys = ['payments', 'deposits'];
const day = 86_400_000;

/** A sign-out leaves payments in their journals for the next session. If the user does not sign in, they are deleted after a day. */
export async function forgetOldPayments(journals: Pick<NamedStore, 'read' | 'write'>): Promise<void> {
  for (const key of keys) {
    const stored = await journals.read(key, (value) => required(JSON.parse(required(value, 'string')), 'map'));
    const entries = requiredList(stored?.entries ?? [], (entry) => required(entry, 'map'));
    const young = entries.filter(({ since }) => Math.abs(Date.now() - Number(since)) < day);
    if (young.length < entries.length) await journals.write(key, JSON.stringify({ ...stored, entries: young }));
  }
}
