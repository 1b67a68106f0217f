import type { HttpClient } from '../../backend/http/httpClient';
import type { Logger } from '../../core/log/logger';
import {
  numberOfType,
  type PagedTransactions,
  readPagedTransactions,
  readTransactionDetails,
  type TransactionDetails,
  type TransactionType,
} from './transaction';

interface Sources {
  readonly client: Pick<HttpClient, 'send'>;
  readonly log: Logger;
}

export interface Period {
  readonly since: string;
  readonly till: string;
}

interface Page {
  readonly accountNumber: string;
  readonly type: TransactionType;
  readonly period: Period | undefined;
  readonly pageNumber: number;
  readonly pageSize: number;
}

// Tags of the steps by which support follows a request. Here they are one.
const remote = 'TransactionHistoryRemoteDataSourceImpl';
const repository = 'TransactionsRepositoryImpl';
const service = 'TransactionsServiceImpl';

/** Requests one page of an account's money history, or of a single month. */
export async function requestTransactions({ client, log }: Sources, asked: Page): Promise<PagedTransactions> {
  const { accountNumber, type, period, pageNumber, pageSize } = asked;
  const number = `tradingAccountNumber: ${accountNumber}`;
  const typeName = `TransactionType.${type}`;
  const [dated, place] = period ? ['dated ', `startDate: ${period.since} endDate: ${period.till}`] : ['', `page: ${pageNumber}`];
  const method = `getTransactions${pageNumber > 1 ? 'NextPage' : ''}${period ? 'ByDates' : ''}`;
  const key = `${log.mask(accountNumber)}${typeName}${period?.since ?? ''}${period?.till ?? ''}`;
  log.debug(`Execute method for key: ${method}-${pageNumber > 1 ? 'null' : 'true'}-${key}`, service);
  log.info(`Get ${dated}transactions from remote datasource for ${number} type: ${typeName} ${place}`, repository);
  log.info(
    period
      ? `getTransactionsByDates ${number}, type: ${typeName}, page: ${pageNumber}, startDate: ${period.since}, endDate: ${period.till}, forced: true`
      : `getTransactions ${number}, type: ${typeName}, pageNumber: ${pageNumber}, forced: true`,
    remote,
  );
  const page = await client.send(
    {
      area: 'payments',
      path: 'transactions-history',
      query: {
        ...period,
        pageNum: pageNumber,
        pageSize,
        tradingAccountNumber: accountNumber,
        type: type === 'all' ? undefined : numberOfType(type),
      },
      bearer: 'user',
    },
    readPagedTransactions,
  );
  log.info(`Set ${dated}transactions to local datasource for ${number} type: ${typeName} ${place}`, repository);
  return page;
}

export async function requestTransactionDetails({ client, log }: Sources, id: string): Promise<TransactionDetails> {
  log.info(`Get transaction details from remote datasource for transactionId: ${id}`, repository);
  log.info(`getTransactionDetails transactionId: ${id}, forced: true`, remote);
  const details = await client.send(
    { area: 'payments', path: `transactions-history/${encodeURIComponent(id)}`, bearer: 'user' },
    readTransactionDetails,
  );
  log.info(`Set transaction details to local datasource for transactionId: ${id}`, repository);
  return details;
}
