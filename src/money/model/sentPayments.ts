import type { NamedStore } from '../../backend/storage/namedStores';
import { readSentPayment, type SentPayment } from './payment';

const key = 'sent-payment';

/** Stores the payment in progress: only one at a time, shared by all tabs, kept during a reload. */
export class SentPayments {
  readonly #store: Pick<NamedStore, 'read' | 'readOrMake' | 'remove'>;

  constructor(store: Pick<NamedStore, 'read' | 'readOrMake' | 'remove'>) {
    this.#store = store;
  }

  find(): Promise<SentPayment | undefined> {
    return this.#store.read(key, readSentPayment);
  }

  /** Resolves with the stored payment: this one, unless another is still in progress. */
  async add(sent: SentPayment): Promise<SentPayment> {
    return readSentPayment(await this.#store.readOrMake(key, JSON.stringify(sent)));
  }

  async remove(id: string): Promise<void> {
    if ((await this.find())?.id === id) await this.#store.remove(key);
  }
}
