import { distinctUntilChanged, filter, map, type Observable, Subject, Subscription, skip } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { HttpClient } from '../../backend/http/httpClient';
import type { Logger } from '../../core/log/logger';
import { type Period, requestTransactionDetails, requestTransactions } from './requestTransactions';
import { detailsOf, type PagedTransactions, type TransactionDetails, type TransactionType } from './transaction';
import type { TransactionHistory } from './transactionHistory';
import { holderTag, pageSize, TransactionList } from './transactionList';
import type { TransactionsStore } from './transactionsStore';

type Account = Pick<TradingAccount, 'id' | 'number' | 'isDemo'>;

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly store: Pick<TransactionsStore, 'history' | 'keepHistory' | 'details' | 'keepDetails'>;
  readonly accounts: Pick<AccountsService, 'figures' | 'refresh'>;
  /** Moments after which updates may have been missed. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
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

/** A list that was never loaded begins with what is known from the list of all types. */
function ofType(all: TransactionHistory | undefined, type: TransactionType): TransactionHistory | undefined {
  const transactions = all?.transactions.filter((each) => each.type === type) ?? [];
  const older = all?.older ? 1 : 0;
  return transactions.length > 0 ? { transactions, older, total: transactions.length + older } : undefined;
}

const noTransactions: PagedTransactions = { pageInfo: { pageNumber: 1, pageSize, total: 0 }, transactions: [] };

/** Owns the money history: one list per account and type, one month of each, and the progress of transactions. */
export class TransactionsService {
  readonly #parts: Parts;
  readonly #opened = new Map<string, Opened>();
  readonly #followed = new Set<string>();
  readonly #subscriptions = new Subscription();
  /** Emits when details of transactions may be stale. */
  readonly changes = new Subject<void>();

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#subscriptions.add(
      parts.wakeUps.subscribe(() => {
        this.#refresh(({ list }) => list.states.observed);
        this.changes.next();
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

  /** Call it after a transaction or a change of its progress: refreshes everything that concerns these accounts. */
  moved(...accountNumbers: readonly string[]): void {
    this.#refresh(({ account }) => accountNumbers.includes(account.number));
    this.#refreshBalances();
    this.changes.next();
  }

  /** The stored details; for a transaction that was never opened, those of its list entry. */
  async keptDetails(id: string): Promise<TransactionDetails | undefined> {
    const kept = await this.#parts.store.details(id);
    if (kept) {
      this.#parts.log.info(
        `Return cached transaction details from local datasource for transactionId: ${id}`,
        'TransactionsRepositoryImpl',
      );
      return kept;
    }
    for (const { list } of this.#opened.values()) {
      const record = list.states.value.data?.transactions.find((each) => each.id === id);
      if (record) return detailsOf(record);
    }
    return undefined;
  }

  async details(id: string): Promise<TransactionDetails> {
    const details = await requestTransactionDetails(this.#parts, id);
    void this.#keep(details);
    return details;
  }

  /** Times of an account's latest transactions by id, as the broker knows them now. */
  async latest(accountNumber: string): Promise<ReadonlyMap<string, Date>> {
    const page = { accountNumber, type: 'all', period: undefined, pageNumber: 1, pageSize: 50 } as const;
    const { transactions } = await requestTransactions(this.#parts, page);
    return new Map(transactions.map(({ id, date }) => [id, date]));
  }

  dispose(): void {
    this.#subscriptions.unsubscribe();
    this.changes.complete();
    for (const { list } of this.#opened.values()) list.states.complete();
  }

  #open(account: Account, type: TransactionType, period: Period | undefined): TransactionList {
    const { client, store, log } = this.#parts;
    // The broker keeps no history for demo accounts.
    if (account.isDemo) return new TransactionList({ fetchPage: async () => noTransactions }, log);
    const fetchPage = (pageNumber: number): Promise<PagedTransactions> =>
      requestTransactions({ client, log }, { accountNumber: account.number, type, period, pageNumber, pageSize });
    if (period) return new TransactionList({ fetchPage, till: period.till }, log);
    return new TransactionList(
      {
        fetchPage,
        restore: async () => {
          const cached = await store.history(account.number, type);
          if (!cached) return ofType(await store.history(account.number, 'all'), type);
          const asked = `tradingAccountNumber: ${account.number} type: TransactionType.${type}`;
          log.info(`Return cached interest from local datasource for ${asked}`, 'TransactionsRepositoryImpl');
          return cached;
        },
        onMerge: (result) => {
          const history = `accountId: ${account.number} type: TransactionType.${type}`;
          if (result === 'next page') log.info(`Add next page to Transactions ${history}`, 'TransactionsLocalDataSourceImpl');
          else log.warning(`Outdated Transactions cache ${history}. Delete cache.`, 'TransactionsLocalDataSourceImpl');
        },
        keep: (history) => store.keepHistory(account.number, type, history),
      },
      log,
    );
  }

  /** A change of the balance means a new transaction. Visible lists are refreshed now, others when they open. */
  #followBalance(accountId: string): void {
    if (this.#followed.has(accountId)) return;
    this.#followed.add(accountId);
    const changes = this.#parts.accounts.figures(accountId).pipe(
      filter((figures) => figures !== undefined),
      map(({ balance }) => balance),
      distinctUntilChanged((before, now) => before.eq(now)),
      skip(1),
    );
    this.#subscriptions.add(
      changes.subscribe(() => {
        this.#parts.log.info('on event: UpdatedHistoryActivitiesEvent', holderTag);
        this.#refresh(({ account, list }) => account.id === accountId && list.states.observed);
      }),
    );
  }

  async #keep(details: TransactionDetails): Promise<void> {
    const { store, log } = this.#parts;
    try {
      const before = await store.details(details.id);
      if (before?.status !== details.status) this.#refreshBalances();
      await store.keepDetails(details);
    } catch (error) {
      log.exception('The transaction cannot be kept', error, 'TransactionsService');
    }
  }

  /** The trading server pushes balances, but its connection may be down. */
  #refreshBalances(): void {
    this.#parts.accounts
      .refresh()
      .catch((error: unknown) => this.#parts.log.exception('Cannot refresh the balances', error, 'TransactionsService'));
  }

  #refresh(isMeant: (opened: Opened) => boolean): void {
    for (const opened of this.#opened.values()) if (isMeant(opened)) void opened.list.revalidate();
  }
}
