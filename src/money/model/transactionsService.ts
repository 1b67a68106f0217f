import { distinctUntilChanged, filter, map, type Observable, Subject, Subscription, skip } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { HttpClient } from '../../backend/http/httpClient';
import type { Logger } from '../../core/log/logger';
import {
  numberOfType,
  type PagedTransactions,
  readPagedTransactions,
  readTransactionDetails,
  type TransactionDetails,
  type TransactionRecord,
  type TransactionType,
} from './transaction';
import { pageSize, TransactionList } from './transactionList';
import type { TransactionsStore } from './transactionsStore';

type Account = Pick<TradingAccount, 'id' | 'number' | 'isDemo'>;

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly store: Pick<TransactionsStore, 'history' | 'keepHistory' | 'details' | 'keepDetails'>;
  readonly accounts: Pick<AccountsService, 'figures'>;
  /** Moments after which updates may have been missed. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

interface Period {
  readonly since: string;
  readonly till: string;
}

interface Opened {
  readonly account: Account;
  readonly period: Period | undefined;
  readonly list: TransactionList;
}

/** The month in local time. */
function periodOf(month: Date): Period {
  const [year, index] = [month.getFullYear(), month.getMonth()];
  const end = new Date(new Date(year, index + 1).getTime() - 1);
  return { since: new Date(year, index).toISOString(), till: end.toISOString().replace('Z', '999Z') };
}

const noTransactions: PagedTransactions = { pageInfo: { pageNumber: 1, pageSize, total: 0 }, transactions: [] };

/** Owns the money history: one list per account and type, one month of each, and the progress of movements. */
export class TransactionsService {
  readonly #parts: Parts;
  readonly #opened = new Map<string, Opened>();
  readonly #followed = new Set<string>();
  readonly #sources = new Subscription();
  /** Emits when details of movements may be stale. */
  readonly news = new Subject<void>();

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#sources.add(
      parts.wakeUps.subscribe(() => {
        this.#refresh(({ list }) => list.states.observed);
        this.news.next();
      }),
    );
  }

  /** Returns the same list for the same arguments. Only the last month is kept. */
  list(account: Account, type: TransactionType, month?: Date): TransactionList {
    const period = month && periodOf(month);
    const key = `${account.number} ${type}${period ? ' month' : ''}`;
    const known = this.#opened.get(key);
    if (known && known.period?.since === period?.since) return known.list;
    const list = this.#open(account, type, period);
    this.#opened.set(key, { account, period, list });
    this.#followBalance(account.id);
    return list;
  }

  /** Requests the newest movements, to find the outcome of an order. */
  async newest(account: Account, type: TransactionType): Promise<readonly TransactionRecord[]> {
    const list = this.list(account, type);
    await list.refresh();
    return list.states.value.data?.transactions.slice(0, pageSize) ?? [];
  }

  /** Call it after a movement or a change of its progress: refreshes everything that concerns these accounts. */
  moved(...accountNumbers: readonly string[]): void {
    this.#refresh(({ account }) => accountNumbers.includes(account.number));
    this.news.next();
  }

  keptDetails(id: string): Promise<TransactionDetails | undefined> {
    return this.#parts.store.details(id);
  }

  async details(id: string): Promise<TransactionDetails> {
    const details = await this.#parts.client.send(
      { area: 'payments', path: `transactions-history/${encodeURIComponent(id)}`, bearer: 'user', refresh: true },
      readTransactionDetails,
    );
    this.#parts.store
      .keepDetails(details)
      .catch((error: unknown) => this.#parts.log.exception('The movement cannot be kept', error, 'TransactionsService'));
    return details;
  }

  dispose(): void {
    this.#sources.unsubscribe();
    this.news.complete();
    for (const { list } of this.#opened.values()) list.states.complete();
  }

  #open(account: Account, type: TransactionType, period: Period | undefined): TransactionList {
    const { client, store, log } = this.#parts;
    // The broker keeps no history for demo accounts.
    if (account.isDemo) return new TransactionList({ fetchPage: async () => noTransactions }, log);
    const fetchPage = (pageNumber: number): Promise<PagedTransactions> =>
      client.send(
        {
          area: 'payments',
          path: 'transactions-history',
          query: {
            ...period,
            pageNum: pageNumber,
            pageSize,
            tradingAccountNumber: account.number,
            type: type === 'all' ? undefined : numberOfType(type),
          },
          bearer: 'user',
          refresh: true,
        },
        readPagedTransactions,
      );
    if (period) return new TransactionList({ fetchPage }, log);
    return new TransactionList(
      {
        fetchPage,
        restore: () => store.history(account.number, type),
        keep: (history) => store.keepHistory(account.number, type, history),
      },
      log,
    );
  }

  /** A change of the balance means a new movement. Visible lists are refreshed now, others when they open. */
  #followBalance(accountId: string): void {
    if (this.#followed.has(accountId)) return;
    this.#followed.add(accountId);
    const changes = this.#parts.accounts.figures(accountId).pipe(
      filter((figures) => figures !== undefined),
      map(({ balance }) => balance),
      distinctUntilChanged((before, now) => before.eq(now)),
      skip(1),
    );
    this.#sources.add(changes.subscribe(() => this.#refresh(({ account, list }) => account.id === accountId && list.states.observed)));
  }

  #refresh(isMeant: (opened: Opened) => boolean): void {
    for (const opened of this.#opened.values()) if (isMeant(opened)) void opened.list.revalidate();
  }
}
