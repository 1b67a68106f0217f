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
  const broker = { status: 0 };
  return {
    broker,
    signIn(userId = 'lena') {
      const news = new Subject<void>();
      const tell = vi.fn();
      const deposits = new OpenDeposits({
        journal: new DepositJournal({ store: stores.open('Journals'), userId, log }),
        transactions: { details: async (id) => readTransactionDetails({ id, status: broker.status }), news },
        tell,
        log,
      });
      return { deposits, news, tell };
    },
  };
}

it('reports a deposit whose form has disappeared', async () => {
  const { broker, signIn } = device();
  const { deposits, tell } = signIn();
  deposits.add('tx-1', '1001');
  broker.status = 2;
  await deposits.report();
  expect(tell).not.toHaveBeenCalled();
  deposits.leave('tx-1');
  await settle();
  expect(tell).toHaveBeenCalledOnce();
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
  expect(second.tell).not.toHaveBeenCalled();
  broker.status = 2;
  second.news.next();
  await settle();
  second.news.next();
  await settle();
  expect(second.tell).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 'tx-1', status: 'paid' }), '1001');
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
  expect(later.tell).not.toHaveBeenCalled();
});
