import { BehaviorSubject, EMPTY, filter, firstValueFrom, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AccountFigures, TradingAccount } from '../../accounts/model/account';
import type { User } from '../../session/model/user';
import { silentLog } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { readTransactionDetails } from '../model/transaction';
import type { DepositDraft } from './depositDraft';
import { isDepositFormComplete } from './depositForm';
import type { PaymentPage } from './depositPayment';
import type { DepositStatusMessage } from './depositStatusLink';
import { LivenessChecks } from './livenessChecks';
import { NewDepositHolder } from './newDepositHolder';
import { PaymentSystems } from './paymentSystems';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const provider = {
  id: 1,
  title: 'Card',
  sortOrder: 1,
  minAmount: '10',
  maxAmount: '5000',
  accountCurrency: 'USD',
  defaultPaymentCurrency: 'USD',
  paymentCurrencies: ['USD', 'EUR'],
  fields: [
    { key: 'name', title: 'Name', type: 0, defaultValue: 'Alex' },
    { key: 'field7', title: 'Card number', type: 0, defaultValue: '4111' },
  ],
};

const account = { id: '1001', number: '500001', currency: 'USD', enabled: true } as TradingAccount;
const refusal = {
  status: 400,
  message: 'Invalid amount.',
  errors: { paymentAmount: { message: 'Invalid amount.', code: 'invalid_amount' } },
};
/** The broker does not respond. */
const unanswered = {};
const payable: object = { kycStatus: 0, transactionId: 'tx-1', url: 'https://pay.example/tx-1' };

/** `ends`: whether the payment page finishes, or 'never' while it stays open; `status`: the deposit's status at the broker afterwards. */
async function open({
  ends = true as boolean | 'never',
  status = 0,
  isFramed = true,
  isBrokerAway = false,
  isHistoryHanging = false,
  reply = payable,
  /** To the first request. */
  answer = undefined as Response | undefined,
  draft = undefined as DepositDraft | undefined,
  forbidden = [] as string[],
} = {}) {
  const sent: unknown[] = [];
  const broker = { status, percent: 90.1, paid: '', isHistoryHanging, isDown: false };
  const ids: (string | null)[] = [];
  const { client } = testClient((url, { headers, body }) => {
    const { pathname, searchParams: query } = new URL(url, 'http://broker');
    if (pathname.includes('/targets/link')) return json({ url: 'https://portal.example/' });
    if (pathname.endsWith('/currency-rate'))
      return json({ toAmount: String(Number(query.get('amount')) * (query.get('toCurrency') === 'EUR' ? broker.percent / 100 : 1)) });
    if (pathname.includes('/deposit/psps/')) return query.has('currency') && isBrokerAway ? json({}, { status: 503 }) : json(provider);
    const order = JSON.parse(String(body));
    sent.push(order);
    ids.push(headers.get('Request-ID'));
    if (answer && sent.length === 1) return answer;
    if (broker.isDown) return json({ traceId: 't-1' }, { status: 503 });
    if (order.paymentCurrency === 'EUR' && order.paymentAmount !== broker.percent) return json(refusal, { status: 400 });
    if (reply === unanswered) return new Promise<Response>(() => undefined);
    return json(reply === payable ? { ...payable, isFramed, transactionId: `tx-${sent.length}` } : reply);
  });
  const log = silentLog;
  const details = async (id: string) => {
    if (broker.isHistoryHanging) return new Promise<never>(() => undefined);
    return readTransactionDetails({ id, status: id === broker.paid ? 2 : broker.status });
  };
  const users = { user: new BehaviorSubject<User | undefined>(undefined) };
  const openTransaction = vi.fn();
  const checkLiveness = vi.fn(async () => true);
  const checked = new Subject<DepositStatusMessage>();
  const stored = { draft };
  const journal = { add: vi.fn(), leave: vi.fn(), showReceipt: vi.fn(), remove: vi.fn() };
  let closePage = (): void => undefined;
  const pay = vi.fn(
    (_: PaymentPage) =>
      new Promise<boolean>((resolve) => {
        closePage = () => resolve(false);
        if (ends !== 'never') resolve(ends);
      }),
  );
  const holder = new NewDepositHolder({
    account,
    providerId: 1,
    systems: new PaymentSystems({ client, users, language: () => 'en' }),
    client,
    transactions: { details, changes: new Subject<void>() },
    accounts: {
      accounts: new BehaviorSubject<readonly TradingAccount[]>([account]),
      figures: () => new BehaviorSubject<AccountFigures | undefined>(undefined),
      refresh: async () => undefined,
    },
    draft: {
      read: () => stored.draft,
      write: (next) => {
        stored.draft = next;
      },
      clear: () => {
        stored.draft = undefined;
      },
    },
    kyc: { depositNotice: async () => undefined },
    configuration: { list: () => forbidden },
    users,
    checks: new LivenessChecks({
      kyc: { checkLiveness },
      openLink: () => ({
        created: firstValueFrom(checked),
        completed: firstValueFrom(checked.pipe(filter(({ status }) => status !== 'created'))),
        dispose: vi.fn(),
      }),
    }),
    journal,
    pay,
    openTransaction,
    language: () => 'en',
    analytics: { logEvent: vi.fn() },
    wakeUps: EMPTY,
    log,
  });
  await vi.advanceTimersByTimeAsync(0);
  if (!draft) await holder.add({ type: 'AmountChanged', amount: '100', isTyped: false });
  await vi.advanceTimersByTimeAsync(0);
  return { holder, sent, ids, openTransaction, checkLiveness, checked, broker, stored, journal, pay, closePage: () => closePage() };
}

it('sends exactly the amounts that were shown', async () => {
  const { holder, sent, openTransaction, stored } = await open();
  await holder.add({ type: 'CurrencyChanged', code: 'EUR' });
  await vi.advanceTimersByTimeAsync(0);
  expect(stored.draft?.fieldValues).toEqual({ name: 'Alex' });
  await holder.send({ type: 'ConfirmButtonPushed' });
  expect(sent).toEqual([
    {
      pspId: 1,
      tradingAccountNumber: 500001,
      paymentAmount: 90.1,
      paymentCurrency: 'EUR',
      accountAmount: 100,
      accountCurrency: 'USD',
      pspFields: { name: 'Alex', field7: '4111' },
      successUrl: 'https://portal.example/',
      faultUrl: 'https://portal.example/',
      appId: 2,
      language: 'en',
    },
  ]);
  expect(openTransaction).toHaveBeenCalledExactlyOnceWith('tx-1');
});

it('restores the previous currency and amount when a new one fails to load', async () => {
  const { holder } = await open({ isBrokerAway: true });
  const errors: unknown[] = [];
  holder.states.subscribe(({ error }) => errors.push(error));
  void holder.add({ type: 'CurrencyChanged', code: 'EUR' });
  // The request is repeated once.
  await vi.advanceTimersByTimeAsync(2_000);
  expect(errors.some(Boolean)).toBe(true);
  const state = await firstValueFrom(holder.states);
  expect(state.data?.paymentCurrency?.code).toBe('USD');
  expect(state.data && isDepositFormComplete(state.data)).toBe(true);
});

it.each([
  ['nothing was paid', { status: 0 }, 0],
  ['it was paid before', { status: 2 }, 1],
  ['the money is on its way', { status: 1 }, 1],
])('a payment page closed by the user when %s', async (_, given, times) => {
  const { holder, openTransaction } = await open({ ends: false, ...given });
  await holder.add({ type: 'ConfirmButtonPushed' });
  expect(openTransaction).toHaveBeenCalledTimes(times);
});

const confirm = { type: 'ConfirmButtonPushed' } as const;

it.each([
  ['unpaid', 0, 0],
  ['paid', 2, 1],
  ['declined', 5, 1],
])('claims no payment when its page was closed and the history hangs, and shows later that it is %s', async (_, status, times) => {
  const { holder, openTransaction, broker } = await open({ ends: false, status, isHistoryHanging: true });
  const end = expect(holder.send(confirm)).rejects.toMatchObject({ l10n: { l10NKey: 'payment_status_unknown' } });
  await vi.advanceTimersByTimeAsync(10_000);
  await end;
  expect(openTransaction).not.toHaveBeenCalled();
  broker.isHistoryHanging = false;
  await vi.advanceTimersByTimeAsync(30_000);
  expect(openTransaction).toHaveBeenCalledTimes(times);
});

it('accepts another deposit although nobody knows what became of one whose page was closed, and says only the reason if it fails', async () => {
  const { holder, sent, broker } = await open({ ends: false, isHistoryHanging: true });
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(10_000);
  broker.isDown = true;
  const end = expect(holder.send(confirm)).rejects.toMatchObject({ l10n: { l10NKey: 'socket_not_authorised' } });
  await vi.advanceTimersByTimeAsync(10_000);
  await end;
  expect(sent).toHaveLength(2);
});

it.each([
  ['the broker is down', json({ traceId: 't-1' }, { status: 503 }), 'socket_not_authorised', true],
  ['the broker refuses it', json({ traceId: 't-1' }, { status: 403 }), undefined, false],
])('says that nothing was paid when %s, and repeats only what may exist', async (_, answer, reason, isSame) => {
  const { holder, ids } = await open({ answer });
  const l10n = { l10NKey: 'deposit_refused', reason: reason && { l10NKey: reason } };
  await expect(holder.send(confirm)).rejects.toMatchObject({ l10n });
  await holder.send(confirm);
  expect([ids.length, new Set(ids).size]).toEqual([2, isSame ? 1 : 2]);
});

it('leaves a deposit to be reported if the form disappears before the broker has said what became of it', async () => {
  const { holder, journal } = await open({ ends: false, isHistoryHanging: true });
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(0);
  holder.dispose();
  await vi.advanceTimersByTimeAsync(10_000);
  expect([journal.leave.mock.calls, journal.remove.mock.calls]).toEqual([[['tx-1']], []]);
});

it('shows a deposit that is paid after its payment page was closed', async () => {
  const { holder, openTransaction, broker } = await open({ ends: false });
  await holder.add(confirm);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(openTransaction).not.toHaveBeenCalled();
  broker.status = 2;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(openTransaction).toHaveBeenCalledExactlyOnceWith('tx-1');
});

it.each([
  ['paid', 2],
  ['on its way', 1],
  ['declined', 5],
  ['cancelled', 6],
])('shows a deposit in another tab as soon as it is %s', async (_, status) => {
  const { holder, openTransaction, broker } = await open({ ends: 'never', isFramed: false });
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(120_000);
  expect(openTransaction).not.toHaveBeenCalled();
  broker.status = status;
  await vi.advanceTimersByTimeAsync(5000);
  expect(openTransaction).toHaveBeenCalledExactlyOnceWith('tx-1');
});

it('leaves a deposit in another tab on screen when an earlier one is paid, and shows that when it is closed', async () => {
  const { holder, openTransaction, broker, journal, closePage } = await open({ ends: 'never', isFramed: false });
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(0);
  closePage();
  await vi.advanceTimersByTimeAsync(0);
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(0);
  broker.paid = 'tx-1';
  await vi.advanceTimersByTimeAsync(60_000);
  expect(openTransaction).not.toHaveBeenCalled();
  closePage();
  await vi.advanceTimersByTimeAsync(0);
  expect(openTransaction).toHaveBeenCalledExactlyOnceWith('tx-1');
  expect(journal.leave).toHaveBeenCalledExactlyOnceWith('tx-2');
});

it.each(['tx-1', 'tx-2'])('does not pay again if %s of two unpaid deposits was paid in the meantime', async (paid) => {
  const { holder, sent, openTransaction, broker } = await open({ ends: false });
  await holder.add(confirm);
  await holder.add(confirm);
  broker.paid = paid;
  await holder.send(confirm);
  expect([sent.length, openTransaction.mock.calls]).toEqual([2, [[paid]]]);
});

it.each([
  ['paid', 2, true, 1],
  ['declined', 5, true, 1],
  ['unpaid', 0, true, 0],
  ['declined after the payment page was closed', 5, false, 0],
  ['paid after the payment page was closed', 2, false, 1],
  ['on its way after the payment page was closed', 1, false, 1],
  ['unknown, because the history hangs', undefined, true, 0],
])('after a reload, with a deposit that is %s', async (_, status, isPaying, times) => {
  const { holder, openTransaction } = await open({
    ...(status === undefined ? { isHistoryHanging: true } : { status }),
    draft: { amount: '70', currency: 'EUR', fieldValues: { name: 'Kim' }, transactionId: 'tx-1', isPaying },
  });
  expect(openTransaction).toHaveBeenCalledTimes(times);
  const { data } = holder.state;
  if (times === 0)
    expect([data?.amount, data?.paymentCurrency?.code, data?.fieldValues]).toEqual(['70', 'EUR', { name: 'Kim', field7: '4111' }]);
});

it('takes no second deposit after a reload as long as the first one may be paid', async () => {
  const draft = { amount: '70', currency: 'USD', fieldValues: {}, transactionId: 'tx-1', isPaying: true };
  const { holder, sent } = await open({ isHistoryHanging: true, draft });
  const end = expect(holder.send(confirm)).rejects.toMatchObject({ l10n: { l10NKey: 'payment_status_unknown' } });
  await vi.advanceTimersByTimeAsync(10_000);
  await end;
  expect(sent).toEqual([]);
});

it('shows the payment page of another deposit in place of the last tab, which returns after a reload meanwhile', async () => {
  const tab = { url: 'https://pay.example/tx-1', returnUrl: 'https://portal.example/' };
  const { holder, checked, pay } = await open({
    ends: 'never',
    isHistoryHanging: true,
    reply: checkFirst,
    draft: { amount: '70', currency: 'USD', fieldValues: {}, transactionId: 'tx-1', isPaying: false, tab },
  });
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(10_000);
  checked.next(created);
  await vi.advanceTimersByTimeAsync(0);
  checked.next({ status: 'passed', url: 'https://pay.example/tx-7', transactionId: 'tx-7' });
  await vi.advanceTimersByTimeAsync(0);
  expect(pay.mock.calls.map(([{ url }]) => url)).toEqual([tab.url, 'https://pay.example/tx-7']);
});

it('submits right after the last digit, with the amount to pay for it', async () => {
  const { holder, sent } = await open();
  await holder.add({ type: 'AmountChanged', amount: '25', isTyped: true });
  await holder.send(confirm);
  expect(sent).toMatchObject([{ accountAmount: 25, paymentAmount: 25 }]);
});

it.each([
  ['refused', 0, 2],
  ['too old', 600_000, 1],
])('asks to confirm the new amount to pay when the rate is %s', async (_, age, requests) => {
  const { holder, sent, broker } = await open();
  await holder.add({ type: 'CurrencyChanged', code: 'EUR' });
  await vi.advanceTimersByTimeAsync(age);
  broker.percent = 95;
  await holder.add(confirm);
  expect(holder.state.data?.isPriceNew).toBe(true);
  await holder.send(confirm);
  expect(sent).toHaveLength(requests);
  expect(sent.at(-1)).toMatchObject({ accountAmount: 100, paymentAmount: 95 });
});

it('tells the user when the broker does not respond, and can be confirmed again after a minute', async () => {
  const { holder, sent } = await open({ reply: unanswered });
  const l10n = { l10NKey: 'deposit_refused', reason: { l10NKey: 'check_connection_and_try_again' } };
  const end = expect(holder.send(confirm)).rejects.toMatchObject({ l10n });
  await vi.advanceTimersByTimeAsync(8000);
  expect(holder.state.data?.isLate).toBe(true);
  await vi.advanceTimersByTimeAsync(57_000);
  await end;
  expect(holder.state.data?.isLate).toBe(false);
  const attempts = sent.length;
  void holder.add(confirm);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent).toHaveLength(attempts + 1);
});

it('is closed if the category is switched off, also when it was opened by its address', async () => {
  const { holder } = await open({ forbidden: ['1'] });
  expect(holder.state.data?.notice?.text).toBe('payment_system_no_psp_warning');
});

const checkFirst = { kycStatus: 2, inspectionId: 'i-1', inspectionData: { data: {} } };
const created: DepositStatusMessage = { status: 'created', url: undefined, transactionId: undefined };

it('continues with a finished check if its result did not arrive', async () => {
  const { holder, sent, checked, checkLiveness, openTransaction } = await open({ reply: checkFirst });
  const end = expect(holder.send(confirm)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(0);
  checked.next(created);
  await vi.advanceTimersByTimeAsync(90_000);
  await end;
  const next = holder.send(confirm);
  await vi.advanceTimersByTimeAsync(0);
  checked.next({ status: 'passed', url: 'https://pay.example/tx-7', transactionId: 'tx-7' });
  await next;
  expect([sent.length, checkLiveness.mock.calls.length, openTransaction.mock.calls]).toEqual([1, 1, [['tx-7']]]);
});

it('starts no check after the form was left', async () => {
  const { holder, checked, checkLiveness } = await open({ reply: checkFirst });
  const sending = holder.add({ type: 'ConfirmButtonPushed' });
  await vi.advanceTimersByTimeAsync(0);
  holder.dispose();
  checked.next(created);
  await sending;
  expect(checkLiveness).not.toHaveBeenCalled();
});
