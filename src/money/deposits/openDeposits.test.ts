import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { NamedStores } from '../../backend/storage/namedStores';
import { silentLog as log } from '../../testing/silentLog';
import { readTransactionDetails } from '../model/transaction';
import { DepositJournal } from './depositJournal';
import { OpenDeposits } from './openDeposits';

const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

function device() {
  const stores = new NamedStores(new MemoryTables(), log);
  const broker = { status: 0, isAway: false };
  return {
    broker,
    signIn(userId = 'lena') {
      const changes = new Subject<void>();
      const showOutcome = vi.fn();
      const details = async (id: string) => {
        if (broker.isAway) throw new Error('The session has ended');
        return readTransactionDetails({ id, status: broker.status });
      };
      const deposits = new OpenDeposits({
        journal: new DepositJournal({ store: stores.open('Journals'), userId, log }),
        transactions: { details, changes },
        showOutcome,
        log,
      });
      return { deposits, changes, showOutcome };
    },
  };
}

it('reports a deposit whose form has disappeared', async () => {
  const { broker, signIn } = device();
  const { deposits, showOutcome } = signIn();
  deposits.add('tx-1', '1001');
  broker.status = 2;
  await deposits.report();
  expect(showOutcome).not.toHaveBeenCalled();
  deposits.leave('tx-1');
  await settle();
  expect(showOutcome).toHaveBeenCalledOnce();
});

it('reports a deposit after the next sign-in, once, as soon as the broker has a result', async () => {
  const { broker, signIn } = device();
  const first = signIn();
  first.deposits.add('tx-1', '1001');
  await settle();
  first.deposits.dispose();
  await settle();
  const second = signIn();
  await second.deposits.report();
  expect(second.showOutcome).not.toHaveBeenCalled();
  broker.status = 2;
  second.changes.next();
  await settle();
  second.changes.next();
  await settle();
  expect(second.showOutcome).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 'tx-1', status: 'paid' }), '1001');
});

it.each([
  ['loaded', false, 0],
  ['not loaded', true, 1],
])('tells the next session of a deposit whose receipt has %s', async (_, isAway, told) => {
  const { broker, signIn } = device();
  const { deposits } = signIn();
  deposits.add('tx-1', '1001');
  Object.assign(broker, { status: 2, isAway });
  await deposits.showReceipt('tx-1');
  await settle();
  deposits.dispose();
  await settle();
  broker.isAway = false;
  const later = signIn();
  await later.deposits.report();
  expect(later.showOutcome).toHaveBeenCalledTimes(told);
});

it.each([
  ['the user has seen', 'lena', true],
  ['belongs to another user', 'kim', false],
])('does not report a deposit that %s', async (_, next, isSeen) => {
  const { broker, signIn } = device();
  const { deposits } = signIn();
  deposits.add('tx-1', '1001');
  if (isSeen) deposits.remove('tx-1');
  await settle();
  deposits.dispose();
  await settle();
  broker.status = 2;
  const later = signIn(next);
  await later.deposits.report();
  expect(later.showOutcome).not.toHaveBeenCalled();
});
