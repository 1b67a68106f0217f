import { BehaviorSubject, EMPTY, firstValueFrom, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import type { User } from '../../session/model/user';
import { silentLog } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { testSender } from '../../testing/testSender';
import { readTransactionDetails } from '../model/transaction';
import { isDepositFormComplete } from './depositForm';
import type { DepositStatusMessage } from './depositStatusLink';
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
  fields: [{ key: 'name', title: 'Name', type: 0, defaultValue: 'Alex' }],
};

const payable: object = { kycStatus: 0, transactionId: 'tx-1', url: 'https://pay.example/tx-1' };

/** `ends`: whether the payment page finishes; `status`: the deposit's status at the broker afterwards. */
async function open({ ends = true, status = 0, isBrokerAway = false, reply = payable } = {}) {
  const sent: unknown[] = [];
  const { client } = testClient((url, { body }) => {
    const { pathname, searchParams: query } = new URL(url, 'http://broker');
    if (pathname.includes('/targets/link')) return json({ url: 'https://portal.example/' });
    if (pathname.endsWith('/currency-rate'))
      return json({ rate: '0.9', toAmount: query.get('toCurrency') === 'EUR' ? '90.10' : query.get('amount') });
    if (pathname.includes('/deposit/psps/')) return query.has('currency') && isBrokerAway ? json({}, { status: 503 }) : json(provider);
    sent.push(JSON.parse(String(body)));
    return json(reply);
  });
  const log = silentLog;
  const details = async (id: string) => {
    if (isBrokerAway) throw new Error('away');
    return readTransactionDetails({ id, status });
  };
  const users = { user: new BehaviorSubject<User | undefined>(undefined) };
  const openMovement = vi.fn();
  const checkLiveness = vi.fn(async () => true);
  const checked = new Subject<DepositStatusMessage>();
  const holder = new NewDepositHolder({
    account: { id: '1001', number: '500001', currency: 'USD' } as TradingAccount,
    providerId: 1,
    systems: new PaymentSystems({ client, users, language: () => 'en' }),
    client,
    sender: testSender(client),
    nameOf: () => 'Deposit',
    transactions: { details },
    kyc: { checkLiveness },
    users,
    openStatusLink: () => ({ created: firstValueFrom(checked), completed: firstValueFrom(checked), dispose: vi.fn() }),
    pay: async () => ends,
    openMovement,
    language: () => 'en',
    analytics: { logEvent: vi.fn() },
    wakeUps: EMPTY,
    log,
  });
  await vi.advanceTimersByTimeAsync(0);
  await holder.add({ type: 'AmountChangedDepositEvent', amount: '100', isTyped: false });
  await vi.advanceTimersByTimeAsync(0);
  return { holder, sent, openMovement, checkLiveness, checked };
}

it('sends exactly the amounts that were shown', async () => {
  const { holder, sent, openMovement } = await open();
  await holder.add({ type: 'CurrencyChangedDepositEvent', code: 'EUR' });
  await vi.advanceTimersByTimeAsync(0);
  await holder.send({ type: 'ConfirmButtonPushedDepositEvent' });
  expect(sent).toEqual([
    {
      pspId: 1,
      tradingAccountNumber: 500001,
      paymentAmount: 90.1,
      paymentCurrency: 'EUR',
      accountAmount: 100,
      accountCurrency: 'USD',
      pspFields: { name: 'Alex' },
      successUrl: 'https://portal.example/',
      faultUrl: 'https://portal.example/',
      appId: 2,
      language: 'en',
    },
  ]);
  expect(openMovement).toHaveBeenCalledExactlyOnceWith('tx-1');
});

it('restores the previous currency and amount when a new one fails to load', async () => {
  const { holder } = await open({ isBrokerAway: true });
  await holder.add({ type: 'CurrencyChangedDepositEvent', code: 'EUR' });
  expect(holder.state.error).toBeDefined();
  await vi.advanceTimersByTimeAsync(0);
  const state = await firstValueFrom(holder.states);
  expect(state.data?.paymentCurrency?.code).toBe('USD');
  expect(state.data && isDepositFormComplete(state.data)).toBe(true);
});

it.each([
  ['nothing was paid', { status: 0 }, 0],
  ['it was paid before', { status: 2 }, 1],
  ['nobody can say', { isBrokerAway: true }, 1],
])('a payment page closed by the user when %s', async (_, given, times) => {
  const { holder, openMovement } = await open({ ends: false, ...given });
  await holder.add({ type: 'ConfirmButtonPushedDepositEvent' });
  expect(openMovement).toHaveBeenCalledTimes(times);
});

it('starts no check after the form was left', async () => {
  const { holder, checked, checkLiveness } = await open({ reply: { kycStatus: 2, inspectionId: 'i-1', inspectionData: { data: {} } } });
  const sending = holder.add({ type: 'ConfirmButtonPushedDepositEvent' });
  await vi.advanceTimersByTimeAsync(0);
  holder.dispose();
  checked.next({ status: 'created', url: undefined, transactionId: undefined });
  await sending;
  expect(checkLiveness).not.toHaveBeenCalled();
});
