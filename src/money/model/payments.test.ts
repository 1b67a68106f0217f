import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { forgetOldPayments } from '../../backend/storage/forgetOldPayments';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { NamedStores } from '../../backend/storage/namedStores';
import { delay } from '../../core/async/delay';
import { Sequencer } from '../../core/async/sequencer';
import { SubmitCancelled } from '../../core/failures';
import { silentLog as log } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { MoneySender } from './moneySender';
import type { Payment } from './payment';
import { PaymentJournal } from './paymentJournal';
import { type EndedPayment, Payments } from './payments';

const payment: Payment = {
  name: '42 to Neteller',
  accountId: '1001',
  accountNumbers: ['500001'],
  path: 'withdrawal',
  body: { amount: '42' },
};
const other: Payment = { ...payment, name: '7 to Skrill', body: { amount: '7' } };

const accepted = (id = '') => json({ transactionId: `tx-${id}` });
const lost = () => new Response('', { status: 504 });
/** Not even the gateway has got it. */
const unheard = () => new Response('', { status: 502 });
const refused = (status: number) => () => json({ traceId: '1' }, { status });
const never = () => new Promise<never>(() => undefined);
const readId = (answer: unknown) => (answer as { transactionId: string }).transactionId.length;

/** A broker that executes each id once, and tabs that share storage and locks. */
function setUp() {
  const executed = new Map<string, unknown>();
  const broker = {
    answer: (id: string): Response | Promise<Response> => accepted(id),
    /** False: it may execute an id twice. */
    isIdempotent: true,
    /** False while the app has no configuration. */
    isConfigured: true,
    configure: async (): Promise<void> => undefined,
    /** Times of all transactions. */
    history: async (): Promise<ReadonlyMap<string, Date>> => new Map([...executed.keys()].map((id) => [`tx-${id}`, new Date(0)])),
  };
  const tables = new MemoryTables();
  const journals = () => new NamedStores(tables, log).open('Journals');
  const locks = new Sequencer();
  const configuration = {
    get isAnswered() {
      return broker.isConfigured;
    },
    ask: () => broker.configure(),
    bool: () => broker.isConfigured && broker.isIdempotent,
  };
  const openTab = (userId = 'lena') => {
    const { client, fetched, connectivity } = testClient((_, { headers, body }) => {
      const id = headers.get('Request-ID') ?? '';
      const answer = broker.answer(id);
      if (!(answer instanceof Response) || [200, 403, 504].includes(answer.status)) executed.set(id, JSON.parse(String(body)).amount);
      return answer;
    });
    const gone = new AbortController();
    const isGone = new Promise<never>((_, reject) => gone.signal.addEventListener('abort', () => reject(new SubmitCancelled())));
    isGone.catch(() => undefined);
    const told: string[] = [];
    const wakeUps = new Subject<void>();
    const onMoved = vi.fn();
    const payments = new Payments({
      journal: new PaymentJournal({ store: journals(), userId, log }),
      sender: new MoneySender(client, configuration),
      latest: () => broker.history(),
      exclusively: async (work, timeout) => {
        const turn = new Promise<() => void>((start) => void locks.run(() => new Promise<void>(start)));
        const end = await (timeout === undefined ? turn : Promise.race([turn, delay(timeout)]));
        if (end) return Promise.race([work(), isGone]).finally(end);
        void turn.then((skip) => skip());
        throw new Error('Too late');
      },
      onMoved,
      wakeUps,
      log,
      showOutcome: ({ payment: { name }, state }, isInstead) => told.push(`${name}: ${state}${isInstead ? ' instead' : ''}`) > 0,
    });
    let last: EndedPayment | undefined;
    const confirm = (which = payment, isRetry = false) =>
      payments.confirm({ payment: which, read: readId }, undefined, isRetry ? last : undefined).then(
        (outcome) => {
          last = outcome;
          return outcome.acceptedBefore ? 'accepted before' : outcome.state;
        },
        (error: unknown) => (error instanceof SubmitCancelled ? 'not sent' : error),
      );
    const signOut = async () => {
      client.forgetUser();
      payments.dispose();
      await new NamedStores(tables, log).clearForSignOut();
    };
    return { payments, confirm, close: () => gone.abort(), signOut, told, wakeUps, onMoved, fetched, connectivity };
  };
  return { openTab, broker, tables, journals, locks, amounts: () => [...executed.values()] };
}

type Tab = ReturnType<ReturnType<typeof setUp>['openTab']>;

/** Long enough for several attempts. */
const later = () => vi.advanceTimersByTimeAsync(20_000);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('carries out one payment at a time, and says when the answer is late', async () => {
  const { openTab, broker, amounts } = setUp();
  const { payments, confirm, onMoved } = openTab();
  broker.isConfigured = false;
  broker.configure = async () => {
    broker.isConfigured = true;
  };
  broker.answer = lost;
  const first = confirm();
  expect(await confirm(other)).toBe('not sent');
  expect(payments.underWay.value).toEqual({ name: payment.name, isLate: false });
  await vi.advanceTimersByTimeAsync(8000);
  expect(payments.underWay.value).toEqual({ name: payment.name, isLate: true });
  broker.answer = accepted;
  await later();
  expect([await first, payments.underWay.value]).toEqual(['accepted', undefined]);
  expect(onMoved).toHaveBeenCalledExactlyOnceWith(payment);
  expect(await confirm()).toBe('accepted');
  expect(amounts()).toEqual(['42', '42']);
});

it.each([
  ['refused', refused(400), 'accepted'],
  ['refused', refused(429), 'accepted'],
  ['unclear', refused(500), 'accepted'],
  ['unclear', refused(503), 'accepted'],
  // A gateway says that nothing was changed, and is wrong.
  ['unclear', refused(504), 'accepted before'],
  // Executed, but nobody can know.
  ['unclear', () => json({}), 'accepted before'],
  ['unclear', () => new Response('<html>', { status: 403 }), 'accepted before'],
])('%s: sends nothing without a new confirmation, and the same payment only once', async (state, answer, next) => {
  const { openTab, broker, amounts } = setUp();
  const { confirm, payments } = openTab();
  broker.answer = answer;
  expect(await confirm()).toBe(state);
  broker.answer = accepted;
  const before = amounts();
  const reloaded = openTab();
  await Promise.all([payments.resume(), reloaded.payments.resume()]);
  expect([amounts(), reloaded.told]).toEqual([before, []]);
  expect([await reloaded.confirm(other), await reloaded.confirm()]).toEqual(['accepted', next]);
  expect(amounts().sort()).toEqual(['42', '7']);
});

const unreadable = () => json({});
/** A gateway, which has not passed it on. */
const stopped = () => new Response('<html>', { status: 429 });

it.each([
  ['was executed', unreadable, false, 'accepted before'],
  ['was not executed', stopped, false, 'accepted'],
  ['was executed, in the same form', unreadable, true, 'accepted'],
])('says which payment was accepted when an equal one %s before, and pays the next one', async (_, answer, isRetry, state) => {
  const { openTab, broker, amounts } = setUp();
  const { confirm } = openTab();
  broker.answer = answer;
  await confirm();
  broker.answer = accepted;
  expect([await confirm(payment, isRetry), amounts()]).toEqual([state, ['42']]);
  expect([await confirm(), amounts()]).toEqual(['accepted', ['42', '42']]);
});

it.each([
  ['was down as well', refused(503), true],
  ['has sent something unreadable', unreadable, false],
])('need not check the history while the broker is down, if it %s before', async (_, answer, isDown) => {
  const { openTab, broker } = setUp();
  broker.answer = answer;
  await openTab().confirm();
  broker.answer = refused(503);
  expect(await openTab().payments.confirm({ payment, read: readId })).toMatchObject({ state: 'unclear', isDown });
});

it.each([
  ['a lost response', lost],
  // A gateway says that nothing was changed, and is wrong.
  ['an error', refused(503)],
])('without ids sends a payment once, and after %s asks to check the history, also when the next attempt is refused', async (_, answer) => {
  const { openTab, broker } = setUp();
  const { payments, confirm, fetched } = openTab();
  broker.isIdempotent = false;
  broker.answer = answer;
  const { state, isDown, failure } = await payments.confirm({ payment, read: readId });
  expect({ state, isDown, failure }).toEqual({ state: 'unclear' });
  broker.answer = refused(400);
  // Another form, which then confirms again.
  expect([await confirm(), fetched.mock.calls.length]).toEqual(['unclear', 1]);
  expect([await confirm(payment, true), fetched.mock.calls.length]).toEqual(['unclear', 2]);
  // The same, with a look at the history in between.
  expect([await confirm(), fetched.mock.calls.length]).toEqual(['unclear', 2]);
  expect([await confirm(), fetched.mock.calls.length]).toEqual(['unclear', 3]);
  broker.answer = accepted;
  broker.history = () => Promise.reject(new Error('No history'));
  expect([await confirm(), await confirm(payment, true)]).toEqual(['unclear', 'accepted']);
});

it('calls no payment refused that was sent before the broker stopped executing each id once', async () => {
  const { openTab, broker } = setUp();
  broker.answer = lost;
  const end = openTab().confirm();
  await vi.advanceTimersByTimeAsync(500);
  broker.answer = () => {
    broker.isIdempotent = false;
    return refused(429)();
  };
  await later();
  expect(await end).toBe('unclear');
});

it('takes a retry for the payment of its own form, not for one before that', async () => {
  const { openTab, broker, amounts } = setUp();
  const { confirm } = openTab();
  broker.answer = unreadable;
  expect([await confirm(), await confirm()]).toEqual(['unclear', 'unclear']);
  broker.answer = accepted;
  expect([await confirm(payment, true), amounts()]).toEqual(['accepted before', ['42']]);
});

it.each([
  ['finds that it was accepted before', unreadable, accepted, 'accepted before', 'accepted before'],
  ['pays it', stopped, accepted, 'accepted', 'accepted before'],
  ['learns that it is refused', stopped, refused(400), 'refused', 'accepted'],
])('does not pay twice when another tab repeats an unclear payment and %s', async (_, answer, repeated, there, here) => {
  const { openTab, broker, amounts } = setUp();
  const [first, second] = [openTab(), openTab()];
  broker.answer = answer;
  await first.confirm();
  broker.answer = repeated;
  expect(await second.confirm()).toBe(there);
  broker.answer = accepted;
  expect([await first.confirm(payment, true), amounts()]).toEqual([here, ['42']]);
});

it('keeps the id in a form that has been open for hours', async () => {
  const { openTab, broker, amounts } = setUp();
  const { confirm } = openTab();
  broker.answer = unreadable;
  await confirm();
  vi.setSystemTime(Date.now() + 4 * 3_600_000);
  broker.answer = accepted;
  expect([await confirm(payment, true), amounts()]).toEqual(['accepted', ['42']]);
});

it('never calls an unclear payment refused because its retry was not sent', async () => {
  const { openTab, broker } = setUp();
  const first = openTab();
  broker.answer = unreadable;
  await first.confirm();
  expect((await first.payments.confirm({ payment, read: readId }, async () => false)).state).toBe('unclear');
  expect(first.fetched).toHaveBeenCalledOnce();
  broker.answer = refused(429);
  expect(await first.confirm()).toBe('unclear');
  broker.history = never;
  void first.confirm();
  await vi.advanceTimersByTimeAsync(1000);
  first.close();
  const { payments, told, fetched } = openTab();
  await payments.resume();
  expect([told, fetched.mock.calls]).toEqual([['42 to Neteller: unclear'], []]);
});

it('claims no success after a reload if the payment may be the one that was unclear before', async () => {
  const { openTab, broker, amounts } = setUp();
  const first = openTab();
  broker.answer = unreadable;
  await first.confirm();
  broker.answer = never;
  void first.confirm();
  await vi.advanceTimersByTimeAsync(1000);
  first.close();
  broker.answer = accepted;
  const { payments, told, confirm } = openTab();
  await payments.resume();
  expect(told).toEqual(['42 to Neteller: unclear']);
  expect([await confirm(), amounts()]).toEqual(['accepted before', ['42']]);
});

it('claims no success as long as the history cannot say whether the payment is new', async () => {
  const { openTab, broker, amounts } = setUp();
  const { confirm } = openTab();
  broker.answer = unreadable;
  await confirm();
  broker.answer = accepted;
  const { history } = broker;
  broker.history = () => new Promise(() => undefined);
  const second = confirm();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await second).toBe('unclear');
  broker.history = history;
  expect([await confirm(), amounts()]).toEqual(['accepted before', ['42']]);
});

it.each([
  ['hangs', never],
  ['fails', unheard],
])('makes room for others after two minutes of a broker that %s, and is not sent later', async (_, answer) => {
  const { openTab, broker, amounts } = setUp();
  const { confirm, fetched } = openTab();
  broker.answer = answer;
  const first = confirm();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(await first).toBe('unclear');
  broker.answer = accepted;
  const attempts = fetched.mock.calls.length;
  await vi.advanceTimersByTimeAsync(3_000_000);
  expect(fetched).toHaveBeenCalledTimes(attempts);
  expect(await confirm(other)).toBe('accepted');
  expect(amounts()).toContain('7');
});

it('finishes a payment after a reload without paying twice', async () => {
  const { openTab, broker, amounts } = setUp();
  const first = openTab();
  broker.answer = never;
  void first.confirm();
  await vi.advanceTimersByTimeAsync(3000);
  first.close();
  broker.answer = accepted;
  broker.isConfigured = false;
  const { payments, told, connectivity } = openTab();
  // Without a network nothing is known yet.
  connectivity.isOnline$.next(false);
  const end = payments.resume();
  await later();
  expect(told).toEqual([]);
  connectivity.isOnline$.next(true);
  await end;
  await openTab().payments.resume();
  expect([told, amounts()]).toEqual([['42 to Neteller: accepted'], ['42']]);
});

it.each([
  ['that was sent long ago', async () => true, 130_000, 'unclear'],
  ['that was still being checked', () => new Promise<boolean>(() => undefined), 1000, 'refused'],
])('after a reload does not send a payment %s', async (_, check, pause, state) => {
  const { openTab, broker } = setUp();
  const first = openTab();
  broker.answer = never;
  void first.payments.confirm({ payment, read: readId }, check).catch(() => undefined);
  await vi.advanceTimersByTimeAsync(0);
  first.close();
  vi.setSystemTime(Date.now() + pause);
  const { payments, told, fetched } = openTab();
  await payments.resume();
  expect(fetched).not.toHaveBeenCalled();
  expect(told).toEqual([`42 to Neteller: ${state}`]);
});

it.each([
  ['the same user', 'lena', ['42 to Neteller: accepted']],
  ['another user', 'alex', []],
])('after the end of the session, %s signs in', async (_, userId, told) => {
  const { openTab, broker, journals, amounts } = setUp();
  broker.answer = lost;
  const first = openTab();
  void first.confirm();
  await vi.advanceTimersByTimeAsync(0);
  await first.signOut();
  broker.answer = accepted;
  await later();
  const next = openTab(userId);
  await next.payments.resume();
  expect([first.told, next.told]).toEqual([[], told]);
  expect(next.fetched).toHaveBeenCalledTimes(told.length);
  expect(amounts()).toEqual(['42']);
  const stored = await journals().read('payments', String);
  expect(stored?.includes(payment.name)).toBe(told.length > 0);
});

it.each([
  ['accepted', 500, 23, accepted, ['42 to Neteller: accepted']],
  ['refused', 500, 23, refused(400), ['42 to Neteller: refused']],
  ['accepted', 60_000, 23, accepted, []],
  ['accepted', 500, 24, accepted, []],
])('tells the next session once what may be unread: %s, after %s ms and %s hours', async (state, pause, hours, answer, told) => {
  const { openTab, broker, journals } = setUp();
  broker.answer = answer;
  const first = openTab();
  expect(await first.confirm()).toBe(state);
  await vi.advanceTimersByTimeAsync(pause);
  await first.signOut();
  await vi.advanceTimersByTimeAsync(hours * 3_600_000);
  await forgetOldPayments(journals());
  expect((await journals().read('payments', String))?.includes(payment.name)).toBe(told.length > 0);
  const next = openTab();
  await next.payments.resume();
  await next.payments.resume();
  await next.signOut();
  const last = openTab();
  await last.payments.resume();
  expect([next.told, last.told, next.fetched.mock.calls]).toEqual([told, [], []]);
});

it('does not report a payment again whose receipt was read', async () => {
  const { openTab } = setUp();
  const first = openTab();
  await first.confirm();
  first.payments.noteReceipt({ ...payment }, 'read');
  await vi.advanceTimersByTimeAsync(500);
  await first.confirm(other);
  await first.signOut();
  const next = openTab();
  await next.payments.resume();
  expect(next.told).toEqual(['7 to Skrill: accepted']);
});

it.each([
  ['was not on screen', () => undefined, [], ['42 to Neteller: accepted']],
  ['was read', ({ payments }: Tab) => payments.noteReceipt({ ...payment }, 'read'), [], []],
  [
    'was left, with a message',
    ({ payments }: Tab) => payments.showOutcome({ state: 'accepted', payment }),
    ['42 to Neteller: accepted'],
    [],
  ],
])('tells once of an accepted payment whose receipt %s when the app was closed', async (_, end, told, toldNext) => {
  const { openTab, amounts } = setUp();
  const first = openTab();
  await first.payments.confirm({ payment, read: readId, hasReceipt: true });
  first.wakeUps.next();
  await vi.advanceTimersByTimeAsync(0);
  end(first);
  await vi.advanceTimersByTimeAsync(0);
  first.close();
  const [next, last] = [openTab(), openTab()];
  await next.payments.resume();
  await last.payments.resume();
  expect([first.told, next.told, last.told, amounts()]).toEqual([told, toldNext, [], ['42']]);
});

it('does not tell of a payment whose receipt opens, although the app wakes up right before its end', async () => {
  const { openTab, tables } = setUp();
  const { payments, wakeUps, told } = openTab();
  const get = tables.get.bind(tables);
  vi.spyOn(tables, 'get').mockImplementation((...key) => delay(5).then(() => get(...key)));
  const waking = setInterval(() => wakeUps.next(), 1);
  const end = payments.confirm({ payment, read: readId, hasReceipt: true });
  await vi.advanceTimersByTimeAsync(500);
  clearInterval(waking);
  expect([(await end).state, told]).toEqual(['accepted', []]);
});

it.each([
  ['accepted', accepted, 'accepted instead', ['42', '7']],
  ['refused', refused(400), 'refused instead', ['7']],
])('does not send a payment that was confirmed while another tab had one in progress: %s', async (state, answer, told, paid) => {
  const { openTab, broker, amounts } = setUp();
  broker.answer = unheard;
  const first = openTab().confirm();
  await vi.advanceTimersByTimeAsync(500);
  const tab = openTab();
  const second = tab.confirm(other);
  await vi.advanceTimersByTimeAsync(500);
  expect([await second, tab.payments.underWay.value?.name]).toEqual(['not sent', payment.name]);
  broker.answer = () => {
    broker.answer = accepted;
    return answer();
  };
  await later();
  expect([await first, tab.told]).toEqual([state, [`42 to Neteller: ${told}`]]);
  expect([await tab.confirm(other), amounts()]).toEqual(['accepted', paid]);
});

it.each([
  ['accepted', accepted],
  ['unclear', () => json({})],
])('lets another tab finish a payment when its own tab is closed: %s', async (state, answer) => {
  const { openTab, broker, amounts } = setUp();
  const first = openTab();
  const second = openTab();
  broker.answer = never;
  void first.confirm();
  await vi.advanceTimersByTimeAsync(500);
  const end = second.payments.resume();
  await vi.advanceTimersByTimeAsync(0);
  expect(second.payments.underWay.value?.name).toBe(payment.name);
  expect(second.fetched).not.toHaveBeenCalled();
  broker.answer = answer;
  first.close();
  await end;
  expect([second.told, amounts()]).toEqual([[`42 to Neteller: ${state}`], ['42']]);
});

it('pays on a full device too, and remembers what is unclear', async () => {
  const { openTab, broker, tables, amounts } = setUp();
  vi.spyOn(tables, 'change').mockRejectedValue(new Error('The device is full'));
  const { confirm } = openTab();
  broker.answer = () => json({});
  expect(await confirm()).toBe('unclear');
  broker.answer = accepted;
  expect([await confirm(), amounts()]).toEqual(['accepted before', ['42']]);
});

it('pays although a tab that sleeps still holds the lock', async () => {
  const { openTab, locks, amounts } = setUp();
  void locks.run(never);
  const end = openTab().confirm();
  await vi.advanceTimersByTimeAsync(500);
  expect([await end, amounts()]).toEqual(['accepted', ['42']]);
});

it.each([
  ['was not on screen', false, ['42 to Neteller: accepted']],
  ['was read', true, []],
])('holds up no start although a tab that sleeps has the lock, if a receipt %s', async (_, isRead, told) => {
  const { openTab, locks } = setUp();
  void locks.run(never);
  const { payments } = openTab();
  const end = payments.confirm({ payment, read: readId, hasReceipt: true });
  await vi.advanceTimersByTimeAsync(500);
  await end;
  if (isRead) payments.noteReceipt(payment, 'read');
  await vi.advanceTimersByTimeAsync(500);
  const next = openTab();
  void next.payments.resume();
  await vi.advanceTimersByTimeAsync(500);
  expect([next.told, next.payments.underWay.value]).toEqual([told, undefined]);
});

it('ends the payment of a tab that sleeps, which then sends nothing', async () => {
  const { openTab, amounts } = setUp();
  const first = openTab().payments.confirm({ payment, read: readId }, () => delay(100_000).then(() => true));
  await vi.advanceTimersByTimeAsync(0);
  const { payments, told } = openTab();
  void payments.resume();
  await vi.advanceTimersByTimeAsync(70_000);
  expect([told, payments.underWay.value]).toEqual([['42 to Neteller: refused'], undefined]);
  await vi.advanceTimersByTimeAsync(30_000);
  expect([(await first).state, amounts()]).toEqual(['refused', []]);
});
