import fc from 'fast-check';
import { expect, it } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import type { TransactionRecord, TransactionStatus } from './transaction';
import { pageSize, TransactionList } from './transactionList';

const settle = () => new Promise((resolve) => setImmediate(resolve));

const transaction = (id: number, status: TransactionStatus = 'inProgress') =>
  ({ id: String(id), date: new Date(id * 1000), status }) as TransactionRecord;

/** A broker whose history changes between two responses; each request waits until the test answers or fails it. */
class Broker {
  transactions: readonly TransactionRecord[];
  requests = 0;
  #next: number;
  #pending: ((fails: boolean) => void) | undefined;

  constructor(count: number) {
    this.#next = count + 1;
    this.transactions = Array.from({ length: count }, (_, i) => transaction(count - i));
  }

  fetchPage = (pageNumber: number) => {
    this.requests++;
    return new Promise<{ pageInfo: { pageNumber: number; pageSize: number; total: number }; transactions: readonly TransactionRecord[] }>(
      (resolve, reject) => {
        expect(this.#pending, 'one request at a time').toBeUndefined();
        this.#pending = (fails) => {
          const start = (pageNumber - 1) * pageSize;
          const pageInfo = { pageNumber, pageSize, total: this.transactions.length };
          if (fails) reject(new Error('No network'));
          else resolve({ pageInfo, transactions: this.transactions.slice(start, start + pageSize) });
        };
      },
    );
  };

  async answer(fails = false): Promise<boolean> {
    await settle();
    const pending = this.#pending;
    this.#pending = undefined;
    pending?.(fails);
    await settle();
    return pending !== undefined;
  }

  add(count: number): void {
    this.transactions = [...Array.from({ length: count }, () => transaction(this.#next++)).reverse(), ...this.transactions];
  }

  finish(index: number): void {
    this.transactions = this.transactions.map((each, i) => (i === index % this.transactions.length ? { ...each, status: 'paid' } : each));
  }

  /** Should not happen: a transaction disappears from the middle. */
  remove(index: number): void {
    this.transactions = this.transactions.filter((_, i) => i !== index % this.transactions.length);
  }
}

/** Reports the visible rows after every change, like the screen. */
function show(list: TransactionList) {
  let at = 0;
  const report = (): void => {
    const count = list.states.value.data?.transactions.length ?? 0;
    const first = Math.max(0, Math.min(at, count - 8));
    list.setVisibleRows(first, first + 20);
  };
  list.states.subscribe(report);
  return (row: number): void => {
    at = row;
    report();
  };
}

const step = fc.oneof(
  { weight: 6, arbitrary: fc.constant({ does: 'answer' } as const) },
  { weight: 1, arbitrary: fc.constant({ does: 'fail' } as const) },
  { weight: 2, arbitrary: fc.record({ does: fc.constant('add' as const), count: fc.constantFrom(1, 2, 12) }) },
  { weight: 2, arbitrary: fc.constant({ does: 'refresh' } as const) },
  { weight: 3, arbitrary: fc.record({ does: fc.constant('scroll' as const), to: fc.nat(60) }) },
  { weight: 2, arbitrary: fc.record({ does: fc.constant('finish' as const), index: fc.nat(60) }) },
);
const removal = fc.record({ does: fc.constant('remove' as const), index: fc.nat(60) });

type Step = typeof step extends fc.Arbitrary<infer Value> ? Value | { does: 'remove'; index: number } : never;

async function live(count: number, steps: readonly Step[], check: (shown: readonly TransactionRecord[]) => void) {
  const broker = new Broker(count);
  const list = new TransactionList({ fetchPage: broker.fetchPage }, log);
  const seen: (readonly TransactionRecord[])[] = [];
  list.states.subscribe(({ data }) => data && seen.push(data.transactions));
  const scroll = show(list);
  const refresh = (): void => void list.refresh().catch(() => undefined);
  refresh();
  for (const each of steps) {
    if (each.does === 'answer') await broker.answer();
    if (each.does === 'fail') await broker.answer(true);
    if (each.does === 'add') broker.add(each.count);
    if (each.does === 'refresh') refresh();
    if (each.does === 'scroll') scroll(each.to);
    if (each.does === 'finish') broker.finish(each.index);
    if (each.does === 'remove') broker.remove(each.index);
  }
  // The network is back; the user refreshes and scrolls to the end.
  refresh();
  for (let row = 0; row <= broker.transactions.length + pageSize; row += pageSize) {
    scroll(row);
    list.goOn();
    for (let left = 20; left > 0 && (await broker.answer()); left--);
  }
  expect(await broker.answer(), 'comes to rest').toBe(false);
  expect(list.states.value.data?.transactions).toEqual(broker.transactions);
  seen.forEach(check);
}

it('never loses, duplicates or reorders a transaction, whatever the order of responses', async () => {
  await fc.assert(
    fc.asyncProperty(fc.nat(45), fc.array(step, { maxLength: 40 }), (count, steps) =>
      live(count, steps, (shown) => {
        const ids = shown.map(({ id }) => Number(id));
        expect(ids, 'without gaps, newest first').toEqual(ids.map((_, i) => (ids[0] ?? 0) - i));
      }),
    ),
    { numRuns: 200 },
  );
});

it('recovers when the broker rewrites its history', async () => {
  await fc.assert(
    fc.asyncProperty(
      fc.nat(45),
      fc.array(fc.oneof({ weight: 8, arbitrary: step }, { weight: 2, arbitrary: removal }), { maxLength: 40 }),
      (count, steps) =>
        live(count, steps, (shown) => expect(new Set(shown.map(({ id }) => id)).size, 'no transaction twice').toBe(shown.length)),
    ),
    { numRuns: 200 },
  );
});

it('adds new transactions at the top as soon as a later page reveals them', async () => {
  const broker = new Broker(25);
  const list = new TransactionList({ fetchPage: broker.fetchPage }, log);
  list.refresh().catch(() => undefined);
  await broker.answer();
  broker.add(1);
  list.setVisibleRows(0, 12);
  await broker.answer();
  await broker.answer();
  expect(list.states.value.data?.transactions).toEqual(broker.transactions.slice(0, 20));
});
