// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { accountServices } from '../../testing/accountServices';
import { showPage } from '../../testing/showPage';
import { testAccount } from '../../testing/testAccount';
import { readTransaction } from '../model/transaction';
import { TransactionRow } from './TransactionRow';

const cent = 5;
const account = (tradingAccountType: number, currency: string) =>
  testAccount({ tradingAccountNumber: '1001', tradingAccountType, currency });

const between = { type: 2, from: '1001', fromText: 'Main', to: '2002', toText: 'Savings' };

it.each([
  ['out of the account', { ...between, accountNumber: '1001', usdAmount: '-1234.5' }, 'To Savings 2002', '−$1,234.50'],
  ['into the account', { ...between, accountNumber: '2002', usdAmount: 20 }, 'From Main 1001', '+$20.00'],
  ['a deposit from nowhere', { type: 0, toText: 'Main' }, 'Transaction', '+$--'],
  ['a withdrawal', { type: 1, fromText: 'Main', toText: 'Bank', status: 10 }, 'Bank', '+$--In progress'],
  ['a bonus', { type: 3, fromText: 'Gift', toText: 'Main', usdAmount: '5' }, 'Main / Gift', '+$5.00'],
  ['another currency', { type: 0, fromText: 'Visa', usdAmount: '5', accountCurrency: 'eur' }, 'Visa', '+€5.00'],
  ['cents', { type: 0, fromText: 'Visa', usdAmount: '500', accountCurrency: 'USD', kind: cent }, 'Visa', '+¢500.00'],
  ['cents of a euro', { type: 0, fromText: 'Visa', usdAmount: '500', currency: 'EUR', kind: cent }, 'Visa', '+¢500.00'],
  ['an outcome that nobody knows', { type: 0, fromText: 'Visa', usdAmount: '5', status: 3 }, 'Visa', '+$5.00In progress'],
  ['a refusal', { type: 0, fromText: 'Visa', usdAmount: '5', status: 5, statusName: 'No', statusNameLocalization: {} }, 'Visa', '+$5.00No'],
])('%s', async (_, json, title, amount) => {
  const { kind, currency, ...rest } = { kind: 0, currency: 'USD', ...json };
  const transaction = readTransaction({ id: 'tx', date: '2026-03-02T09:30:00', status: 2, ...rest });
  const leave = await showPage(
    <TransactionRow transaction={transaction} account={account(kind, currency)} onOpen={() => undefined} />,
    accountServices(),
  );
  const words = document.body.textContent;
  leave();
  expect([words.slice(0, title.length), words.slice(-amount.length)]).toEqual([title, amount]);
});
