import { expect, it } from 'vitest';
import { keptLog } from '../../testing/keptLog';
import { json, testClient } from '../../testing/testClient';
import { requestTransactions } from './requestTransactions';

it('logs each request of the history', async () => {
  const { client } = testClient(() => json({ page: { pageNumber: 2, pageSize: 10, total: 11 }, result: [] }));
  const { log, entries } = keptLog();
  const asked = { accountNumber: '5001', type: 'deposit', period: undefined, pageNumber: 2, pageSize: 10 } as const;
  await requestTransactions({ client, log }, asked);
  await requestTransactions({ client, log }, { ...asked, period: { since: 'S', till: 'T' } });
  const history = 'tradingAccountNumber: *** type: TransactionType.deposit';
  expect(entries.filter(({ level }) => level !== 'debug').map(({ tag, message }) => `${tag}: ${message}`)).toEqual([
    `TransactionsRepositoryImpl: Get transactions from remote datasource for ${history} page: 2`,
    'TransactionHistoryRemoteDataSourceImpl: getTransactions tradingAccountNumber: ***, type: TransactionType.deposit, pageNumber: 2, forced: true',
    `TransactionsRepositoryImpl: Set transactions to local datasource for ${history} page: 2`,
    `TransactionsRepositoryImpl: Get dated transactions from remote datasource for ${history} startDate: S endDate: T`,
    'TransactionHistoryRemoteDataSourceImpl: getTransactionsByDates tradingAccountNumber: ***, type: TransactionType.deposit, page: 2, startDate: S, endDate: T, forced: true',
    `TransactionsRepositoryImpl: Set dated transactions to local datasource for ${history} startDate: S endDate: T`,
  ]);
  expect(JSON.stringify(entries)).not.toContain('5001');
});
