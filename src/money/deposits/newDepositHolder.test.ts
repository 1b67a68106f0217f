import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import { Logger } from '../../core/logger';
import type { User } from '../../session/model/user';
import { json, testClient } from '../../testing/testClient';
import { MoneySender } from '../model/moneySender';
import { readTransactionDetails } from '../model/transaction';
import { isDepositFormComplete } from './depositForm';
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

/** `ends`: whether the payment page comes to its end by itself; `status`: what the broker then says of the deposit. */
async function open({ ends = true, status = 0, isBrokerAway = false } = {}) {
  const sent: unknown[] = [];
  const { client } = testClient((url, { body }) => {
    const { pathname, searchParams: query } = new URL(url, 'http://broker');
    if (pathname.includes('/targets/link')) return json({ url: 'https://portal.example/' });
    if (pathname.endsWith('/currency-rate'))
      return json({ rate: '0.9', toAmount: query.get('toCurrency') === 'EUR' ? '90.10' : query.get('amount') });
    if (pathname.includes('/deposit/psps/')) return query.has('currency') && isBrokerAway ? json({}, { status: 503 }) : json(provider);
    sent.push(JSON.parse(String(body)));
    return json({ kycStatus: 0, transactionId: 'tx-1', url: 'https://pay.example/tx-1' });
  });
  const log = new Logger('flowDeposit', 'none', []);
  const details = async (id: string) => {
    if (isBrokerAway) throw new Error('away');
    return readTransactionDetails({ id, status });
  };
  const openMovement = vi.fn();
  const holder = new NewDepositHolder({
    account: { id: '1001', number: '500001', currency: 'USD' } as TradingAccount,
    providerId: 1,
    systems: new PaymentSystems({ client, language: () => 'en' }),
    client,
    sender: new MoneySender({ transactions: { newest: async () => [], moved: () => undefined }, log }),
    transactions: { details },
    kyc: { checkLiveness: async () => true },
    users: { user: new BehaviorSubject<User | undefined>(undefined) },
    openStatusLink: () => {
      throw new Error('No check was asked for');
    },
    pay: async () => ends,
    openMovement,
    language: () => 'en',
    analytics: { logEvent: vi.fn() },
    log,
  });
  await vi.advanceTimersByTimeAsync(0);
  await holder.add({ type: 'AmountChangedDepositEvent', amount: '100', isTyped: false });
  await vi.advanceTimersByTimeAsync(0);
  return { holder, sent, openMovement };
}

it('sends the pair of amounts that was shown', async () => {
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

it('has the old currency with its amount back when the other one cannot be had', async () => {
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
])('a payment page that is closed by hand when %s', async (_, given, times) => {
  const { holder, openMovement } = await open({ ends: false, ...given });
  await holder.send({ type: 'ConfirmButtonPushedDepositEvent' });
  expect(openMovement).toHaveBeenCalledTimes(times);
});
