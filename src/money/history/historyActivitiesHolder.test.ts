import { expect, it, vi } from 'vitest';
import { keptLog } from '../../testing/keptLog';
import type { TransactionRecord } from '../model/transaction';
import { HistoryActivitiesHolder } from './historyActivitiesHolder';

it('filters by month, and logs its events by name', async () => {
  const { log, entries } = keptLog();
  const navigation = { push: vi.fn(), rename: vi.fn() };
  const holder = new HistoryActivitiesHolder({ accountId: () => '1001', navigation, log }, { kind: 'withdraw', month: undefined });
  const [march, may] = [new Date(2026, 2), new Date(2026, 4)];
  await holder.add({ type: 'MonthGroupPushed', date: may });
  expect(holder.state.data).toEqual({ kind: 'withdraw', month: undefined, asked: may });
  await holder.add({ type: 'AddDateFilter', date: march });
  expect(holder.state.data).toEqual({ kind: 'withdraw', month: march, asked: undefined });
  await holder.add({ type: 'MonthGroupPushed', date: march });
  expect(holder.state.data).toEqual({ kind: 'withdraw', month: undefined, asked: undefined });
  await holder.add({ type: 'ItemPushed', record: { id: 'tx-1' } as TransactionRecord });
  const address = '/trading-accounts/1001/history-activities?transaction-type=withdraw';
  expect(navigation.rename.mock.calls).toEqual([[`${address}&month=2026-03`], [address]]);
  expect(entries.map(({ message }) => message).filter((line) => line.startsWith('on event'))).toEqual([
    'on event: MonthGroupPushedHistoryActivitiesEvent',
    'on event: AddDateFilterHistoryActivitiesEvent',
    'on event: DateFilterChangedHistoryActivitiesEvent',
    'on event: MonthGroupPushedHistoryActivitiesEvent',
    'on event: ItemPushedHistoryActivitiesEvent',
  ]);
});
