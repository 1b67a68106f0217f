import { BehaviorSubject, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AccountFigures, TradingAccount } from '../../accounts/model/account';
import type { ApiRequest } from '../../backend/http/request';
import { delay } from '../../core/async/delay';
import { decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { silentLog } from '../../testing/silentLog';
import { testAccount } from '../../testing/testAccount';
import { readWithdrawalDestination } from './withdrawalDestination';
import { WithdrawalFormHolder } from './withdrawalFormHolder';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const account = (id: number) => testAccount({ id, tradingAccountNumber: `50000${id}` });
const figures = (balance: number) => ({ balance: decimal(balance), marginFree: decimal(balance) }) as AccountFigures;
const settle = () => vi.advanceTimersByTimeAsync(0);

async function opened() {
  const [one, two] = [account(1), account(2)];
  const list = new BehaviorSubject<readonly TradingAccount[]>([one, two]);
  const money = new Map(['1', '2'].map((id) => [id, new BehaviorSubject<AccountFigures | undefined>(figures(500))]));
  const rates: ((toAmount?: string) => void)[] = [];
  const asked: string[] = [];
  const wakeUps = new Subject<void>();
  const control = { delay: 0, unsent: 'refused' };
  const answer = (path: string, query: Record<string, unknown> = {}): unknown => {
    asked.push(`${path} ${query.fromAccountNumber ?? query.amount ?? ''}`);
    if (path === 'validate-transaction') {
      const maxAmount = money.get(String(query.fromAccountNumber).slice(-1))?.value?.balance.toFixed();
      const limits = { allowed: true, minAmount: '10', maxAmount };
      return control.delay > 0 ? delay(control.delay).then(() => limits) : limits;
    }
    if (path === 'withdrawal') return { transactionId: 'tx-1' };
    return new Promise((resolve, reject) => {
      rates.push((toAmount) => (toAmount ? resolve({ toAmount, rate: '1' }) : reject(new Error('away'))));
    });
  };
  const services = {
    client: { send: async (request: ApiRequest, read: (json: unknown) => unknown) => read(await answer(request.path, request.query)) },
    accounts: { accounts: list, find: (id: string) => list.value.find((each) => each.id === id), figures: (id: string) => money.get(id) },
    payments: {
      confirm: vi.fn(async ({ payment, read }, check) =>
        (await check()) ? { payment, state: 'accepted', answer: read(answer(payment.path)) } : { payment, state: control.unsent },
      ),
      showOutcome: vi.fn(),
    },
    nameOf: () => 'Withdrawal',
    navigation: { path: '/trading-accounts/1/withdraws/bank/new', replace: vi.fn() },
    wakeUps,
    log: silentLog,
  } as unknown as ConstructorParameters<typeof WithdrawalFormHolder>[0];
  const to = readWithdrawalDestination({ key: 'bank', currency: 'USD' });
  const holder = new WithdrawalFormHolder(services, { from: one, to });
  await settle();
  const seen = () => {
    const { from, amount, limits, conversion } = holder.state.data ?? {};
    return [from?.id, amount, limits?.max?.toFixed(), conversion?.status];
  };
  const type = (amount: string) => holder.add({ type: 'ValidateWithdrawAccountEvent', amount });
  /** Until the user sees what will arrive. */
  const enter = async (amount: string) => {
    await type(amount);
    await settle();
    rates.at(-1)?.(amount);
    await settle();
  };
  return { holder, services, control, wakeUps, money, list, rates, asked, seen, type, enter, one, two };
}

it('keeps account and amount while the limits follow the live balance', async () => {
  const { seen, type, money, list, one, two, asked } = await opened();
  await type('400');
  expect(seen()).toEqual(['1', '400', '500', 'asking']);
  money.get('2')?.next(figures(7));
  await settle();
  list.next([one, { ...two, enabled: false }]);
  money.get('1')?.next(figures(300));
  await settle();
  expect(seen()).toEqual(['1', '400', '300', 'none']);
  for (let balance = 310; balance <= 400; balance += 10) money.get('1')?.next(figures(balance));
  await vi.advanceTimersByTimeAsync(2000);
  expect(seen()).toEqual(['1', '400', '400', 'asking']);
  expect(asked.filter((call) => call.startsWith('validate'))).toEqual(Array(3).fill('validate-transaction 500001'));
});

it('shows current limits, also when the balance changes while they load', async () => {
  const { seen, money, control } = await opened();
  control.delay = 3000;
  money.get('1')?.next(figures(400));
  await vi.advanceTimersByTimeAsync(2500);
  control.delay = 0;
  money.get('1')?.next(figures(300));
  await vi.advanceTimersByTimeAsync(5000);
  expect(seen()).toEqual(['1', '', '300', 'none']);
});

it('ignores late rates for another amount, and outdated ones', async () => {
  const { seen, type, rates, wakeUps } = await opened();
  await type('100');
  await settle();
  await type('');
  rates[0]?.();
  await settle();
  expect(seen()).toEqual(['1', '', '500', 'none']);
  await type('5');
  await type('200');
  await settle();
  rates[1]?.('200');
  await settle();
  expect(seen()).toEqual(['1', '200', '500', 'done']);
  wakeUps.next();
  await settle();
  expect(seen()).toEqual(['1', '200', '500', 'asking']);
});

it('keeps the amount for another account, and ignores responses for the previous one', async () => {
  const { holder, two, type, seen, money, control } = await opened();
  money.get('2')?.next(figures(70));
  await type('100');
  control.delay = 1000;
  money.get('1')?.next(figures(400));
  await settle();
  control.delay = 0;
  await holder.add({ type: 'SelectWithdrawAccountEvent', account: two });
  expect(seen()).toEqual(['2', '100', '70', 'none']);
  await vi.advanceTimersByTimeAsync(1000);
  expect(seen()).toEqual(['2', '100', '70', 'none']);
});

it('submits the shown values and opens the next page', async () => {
  const { holder, type, enter, wakeUps, services, asked, rates } = await opened();
  await type('9');
  await holder.add({ type: 'SubmitWithdrawMethodEvent' });
  await enter('100');
  wakeUps.next();
  await settle();
  await holder.add({ type: 'SubmitWithdrawMethodEvent' });
  expect(services.payments.confirm).not.toHaveBeenCalled();
  rates.at(-1)?.('99');
  await settle();
  await holder.send({ type: 'SubmitWithdrawMethodEvent' });
  expect(asked.filter((call) => call.startsWith('withdrawal'))).toHaveLength(1);
  const [[receipt] = []] = vi.mocked(services.navigation.replace).mock.calls;
  expect(receipt).toContain('/trading-accounts/1/transaction-overview/tx-1?');
});

it('names every payment that may have been made, and repeats one with the id that it has', async () => {
  const { holder, enter, services } = await opened();
  const confirm = vi.mocked(services.payments.confirm);
  const submit = async (amount: string, state: string, failure?: Error) => {
    confirm.mockImplementationOnce(async ({ payment }) => ({ payment, state, failure }) as never);
    await enter(amount);
    await holder.send({ type: 'SubmitWithdrawMethodEvent' }).catch(() => undefined);
    return [confirm.mock.lastCall?.[2]?.payment.body.amount, ...(holder.state.data?.ended.map(({ payment }) => payment.body.amount) ?? [])];
  };
  expect(await submit('50', 'unclear')).toEqual([undefined, '50']);
  expect(await submit('40', 'unclear')).toEqual([undefined, '50', '40']);
  expect(await submit('30', 'refused', new Error('no'))).toEqual([undefined, '50', '40']);
  expect(await submit('50', 'refused')).toEqual(['50', '50', '40']);
  expect(await submit('50', 'refused', new Error('no'))).toEqual(['50', '40']);
});

it('empties the amount if the payment was accepted before, so that another tap does not pay again', async () => {
  const { holder, enter, services, seen } = await opened();
  const outcome = { state: 'accepted', acceptedBefore: new Date() };
  vi.mocked(services.payments.confirm).mockImplementationOnce(async ({ payment }) => ({ payment, ...outcome }) as never);
  await enter('50');
  await holder.send({ type: 'SubmitWithdrawMethodEvent' }).catch(() => undefined);
  expect(seen()[1]).toBe('');
});

/** The user has seen that 90 of the 100 will arrive, and has left the form open since. */
async function openedWithOldRate() {
  const form = await opened();
  await form.type('100');
  await settle();
  form.rates[0]?.('90');
  await vi.advanceTimersByTimeAsync(130_000);
  return form;
}

it.each(['refused', 'unclear'])('asks again when the amount that arrives has changed, and leaves the payment %s', async (state) => {
  const { holder, asked, rates, control } = await openedWithOldRate();
  control.unsent = state;
  const submit = () => holder.send({ type: 'SubmitWithdrawMethodEvent' }).catch((error: unknown) => error);
  const first = submit();
  await settle();
  rates[1]?.('85');
  expect(await first).toBeInstanceOf(SubmitCancelled);
  expect(holder.state.data?.isArrivalNew).toBe(true);
  expect(asked.filter((call) => call.startsWith('withdrawal'))).toHaveLength(0);
  expect(await submit()).toBeUndefined();
  expect(asked.filter((call) => call.startsWith('withdrawal'))).toHaveLength(1);
});

it.each([
  ['comes late', false],
  ['comes after the next confirmation', true],
])('sends nothing without a new rate, and asks again when one %s', async (_, isRepeated) => {
  const { holder, type, asked, rates, seen } = await openedWithOldRate();
  const submit = () => holder.send({ type: 'SubmitWithdrawMethodEvent' }).catch((error: unknown) => error);
  const end = submit();
  await vi.advanceTimersByTimeAsync(8000);
  expect([await end, seen().at(-1)]).toEqual([expect.any(SubmitCancelled), 'failed']);
  if (isRepeated) {
    await type('100');
    void submit();
    await settle();
  }
  rates.at(-1)?.('85');
  await settle();
  expect([seen().at(-1), holder.state.data?.isArrivalNew]).toEqual(['done', true]);
  expect(asked.filter((call) => call.startsWith('withdrawal'))).toHaveLength(0);
});

it('sends nothing while it asks again for a rate that could not be had', async () => {
  const { holder, asked, rates, control } = await openedWithOldRate();
  control.delay = 1000;
  const end = holder.send({ type: 'SubmitWithdrawMethodEvent' }).catch((error: unknown) => error);
  await settle();
  rates[1]?.();
  await vi.advanceTimersByTimeAsync(1000);
  expect(await end).toBeInstanceOf(SubmitCancelled);
  expect(asked.filter((call) => call.startsWith('withdrawal'))).toHaveLength(0);
});

it.each([
  ['the receipt has opened', '/trading-accounts/1/transaction-overview/tx-1', 0],
  ['the user has gone back before that', '/trading-accounts/1/withdraws', 1],
])('tells the outcome as a message only if no page shows it: %s', async (_, path, messages) => {
  const { holder, enter, services } = await opened();
  await enter('100');
  await holder.send({ type: 'SubmitWithdrawMethodEvent' });
  Object.assign(services.navigation, { path });
  holder.dispose();
  expect(services.payments.showOutcome).toHaveBeenCalledTimes(messages);
});
