import type { HttpClient } from '../backend/http/httpClient';
import { MemoryTables } from '../backend/storage/memoryTables';
import { NamedStores } from '../backend/storage/namedStores';
import { MoneySender } from '../money/model/moneySender';
import { SentPayments } from '../money/model/sentPayments';
import { silentLog as log } from './silentLog';

/** A sender that uses the given client and shows no messages. */
export function testSender(client: Pick<HttpClient, 'send'>): MoneySender {
  const sent = new SentPayments(new NamedStores(new MemoryTables(), log).open('TransactionsPersistent'));
  return new MoneySender({ client, sent, userId: undefined, onMoved: () => undefined, tell: () => undefined, log });
}
