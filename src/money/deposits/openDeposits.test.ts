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
      const form = { isShown: false };
      const deposits = new OpenDeposits({
        journal: new DepositJournal({ store: stores.open('Journals'), userId, log }),
        transactions: { details: async (id) => readTransactionDetails({ id, status: broker.status }), news },
        isShown: () => form.isShown,
        tell,
        log,
      });
      return { deposits, news, tell, form };
    },
  };
}

it('reports a deposit at the next sign-in, once, or as soon as the broker has a result', async () => {
  const { broker, signIn } = device();
  const first = signIn();
  first.form.isShown = true;
  first.deposits.add('tx-1', '1001');
  await first.deposits.report();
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
  expect(first.tell).not.toHaveBeenCalled();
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
  deposits.dispose();
  await settle();
  broker.status = 2;
  const later = signIn(next);
  await later.deposits.report();
  expect(later.tell).not.toHaveBeenCalled();
});
