import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { decimal } from '../../core/decimal';
import { silentLog } from '../../testing/silentLog';
import { Conversion } from './conversion';
import type { CurrencyRate, PaymentAmountRequest } from './currencyRate';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const ask = (amount: string, toCurrency = 'EUR'): PaymentAmountRequest => ({
  transactionType: 'deposit',
  fromCurrency: 'USD',
  toCurrency,
  amount: decimal(amount),
});

function converting() {
  const answers: ((toAmount?: string) => void)[] = [];
  const requestRate = vi.fn(
    () =>
      new Promise<CurrencyRate>((resolve) =>
        answers.push((toAmount) =>
          resolve({ rate: undefined, commission: undefined, toAmount: toAmount === undefined ? undefined : decimal(toAmount) }),
        ),
      ),
  );
  const conversion = new Conversion({ requestRate, log: silentLog });
  const seen = () => {
    const state = conversion.state.value;
    return [state.status, state.request?.amount.toFixed(), state.status === 'done' ? state.amount.toFixed() : undefined];
  };
  return { conversion, requestRate, answers, seen };
}

it('debounces conversions, and never shows an old result next to a new amount', async () => {
  const { conversion, requestRate, answers, seen } = converting();
  for (const amount of ['1', '10']) conversion.ask(ask(amount), 1000);
  await vi.advanceTimersByTimeAsync(1000);
  expect(requestRate).toHaveBeenCalledTimes(1);
  conversion.ask(ask('100'), 1000);
  answers[0]?.('9.24');
  await vi.advanceTimersByTimeAsync(999);
  expect(seen()).toEqual(['asking', '100', undefined]);
  await vi.advanceTimersByTimeAsync(1);
  answers[1]?.('92.40');
  await vi.advanceTimersByTimeAsync(0);
  expect(seen()).toEqual(['done', '100', '92.4']);
});

it.each([undefined, '0'])('ignores a response with the amount %s', async (toAmount) => {
  const { conversion, answers, seen } = converting();
  conversion.ask(ask('10'));
  await vi.advanceTimersByTimeAsync(0);
  answers[0]?.(toAmount);
  await vi.advanceTimersByTimeAsync(0);
  expect(seen()).toEqual(['failed', '10', undefined]);
});

it('tells after seven seconds that the broker does not convert an amount, and shows the result when it arrives after all', async () => {
  const { conversion, answers, seen } = converting();
  conversion.ask(ask('10'));
  await vi.advanceTimersByTimeAsync(7000);
  expect(seen()).toEqual(['failed', '10', undefined]);
  answers[0]?.('9.24');
  await vi.advanceTimersByTimeAsync(0);
  expect(seen()).toEqual(['done', '10', '9.24']);
});
