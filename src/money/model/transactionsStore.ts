import type { NamedStore } from '../../backend/storage/namedStores';
import type { Logger } from '../../core/log/logger';
import { requiredList } from '../../core/wire/json';
import {
  readPagingInfo,
  readTransaction,
  readTransactionDetails,
  type TransactionDetails,
  type TransactionType,
  writeTransaction,
  writeTransactionDetails,
} from './transaction';
import type { TransactionHistory } from './transactionHistory';
import { pageSize } from './transactionList';

type CacheKind = 'transactions' | 'paging' | 'detail';

/** More pages would slow down every start; the broker has the rest. */
const maxPages = 10;

const cacheKey = (kind: CacheKind, id: string, type?: TransactionType): string =>
  `${kind}-${id}-${type === undefined ? 'null' : `TransactionType.${type}`}`;

const tag = 'TransactionsLocalDataSourceImpl';

/** Stores the money history on the device until sign-out. */
export class TransactionsStore {
  readonly #store: Pick<NamedStore, 'read' | 'write' | 'writeAll'>;
  readonly #log: Logger;

  constructor(store: Pick<NamedStore, 'read' | 'write' | 'writeAll'>, log: Logger) {
    this.#store = store;
    this.#log = log;
  }

  async history(accountNumber: string, type: TransactionType): Promise<TransactionHistory | undefined> {
    const history = `accountId: ${accountNumber} type: TransactionType.${type}`;
    this.#log.info(`Get Transactions ${history}`, tag);
    this.#log.info(`Get PagingData ${history}`, tag);
    const [pages, paging] = await Promise.all([
      this.#store.read(cacheKey('transactions', accountNumber, type), (value) =>
        requiredList(value, (page) => requiredList(page, readTransaction)),
      ),
      this.#store.read(cacheKey('paging', accountNumber, type), readPagingInfo),
    ]);
    this.#log.info(() => `Recieve Transactions ${history} - ${this.#log.mask(pages?.flat() ?? null)}`, tag);
    this.#log.info(() => `Recieve PagingData ${history} - ${this.#log.mask(paging ?? null)}`, tag);
    this.#log.info(`HasTransactionsCache ${history} - ${pages !== undefined}`, tag);
    if (!pages || !paging) return undefined;
    const transactions = pages.flat();
    return { transactions, older: Math.max(0, paging.total - transactions.length), total: Math.max(paging.total, transactions.length) };
  }

  /** Written together: a page is useless without its position. */
  async keepHistory(accountNumber: string, type: TransactionType, { transactions, older }: TransactionHistory): Promise<void> {
    const history = `accountId: ${accountNumber} type: TransactionType.${type}`;
    this.#log.info(`Set Transactions ${history} pagedTransactions: [${transactions.length}]`, tag);
    // Only full pages, except for the oldest one: the next page starts where the last one ended.
    const count = older === 0 ? transactions.length : transactions.length - (transactions.length % pageSize);
    const kept = transactions.slice(0, Math.min(count, maxPages * pageSize)).map(writeTransaction);
    const pages = Array.from({ length: Math.max(1, Math.ceil(kept.length / pageSize)) }, (_, i) =>
      kept.slice(i * pageSize, (i + 1) * pageSize),
    );
    await this.#store.writeAll({
      [cacheKey('transactions', accountNumber, type)]: pages,
      [cacheKey('paging', accountNumber, type)]: { pageNumber: pages.length, pageSize, total: transactions.length + older },
    });
    this.#log.info(`Write Transactions [${pages.length}] ${history} to local cache`, tag);
  }

  async details(id: string): Promise<TransactionDetails | undefined> {
    this.#log.info(`Get TransactionDetails transactionId: ${id}`, tag);
    const details = await this.#store.read(cacheKey('detail', id), readTransactionDetails);
    this.#log.info(() => `Recieve TransactionDetails transactionId: ${id} - ${this.#log.mask(details ?? null)}`, tag);
    this.#log.info(`HasTrasactionDetailsCache transactionId: ${id}  - ${details !== undefined}`, tag);
    return details;
  }

  keepDetails(details: TransactionDetails): Promise<void> {
    return this.#store.write(cacheKey('detail', details.id), writeTransactionDetails(details));
  }
}
