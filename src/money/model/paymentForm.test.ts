import { describe, expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import type { ConversionState } from './conversion';
import { arrivalOf, isReady, type PaymentForm } from './paymentForm';

const dollars = { id: 'w', balance: undefined, currency: 'USD' };
const cents = { ...dollars, type: 'cent' } as const;
const euros = { ...dollars, currency: 'EUR' };

const form = (change: Partial<PaymentForm>): PaymentForm => ({
  kind: 'transfer',
  from: dollars,
  to: dollars,
  limits: { isAllowed: true, reason: undefined, min: decimal(10), max: decimal('1000.5'), currency: 'USD' },
  failure: undefined,
  amount: '300',
  conversion: { status: 'none' },
  isArrivalNew: false,
  ended: [],
  ...change,
});

const fils = { isAllowed: true, reason: undefined, min: decimal(10), max: decimal('500.125'), currency: 'KWD' };

const converted = (amount: string, toAmount?: string): ConversionState => {
  const request = { transactionType: 'withdraw', fromCurrency: 'USD', toCurrency: 'EUR', amount: decimal(amount) } as const;
  if (toAmount === undefined) return { status: 'failed', request };
  const rate = { rate: decimal('0.92'), toAmount: decimal(toAmount), commission: decimal(0) };
  return { status: 'done', request, amount: decimal(toAmount), rate };
};

describe('the amount to receive', () => {
  const seen = (change: Partial<PaymentForm>) => {
    const arrival = arrivalOf(form(change));
    return arrival.status === 'done' ? `${arrival.amount.toFixed()} at ${arrival.rate?.toFixed()}` : arrival.status;
  };

  it.each([
    [{}, '300 at 1'],
    [{ to: cents }, '30000 at 100'],
    [{ from: cents }, '3 at 0.01'],
    [{ amount: '' }, 'none'],
    [{ amount: '9' }, 'none'],
    [{ amount: '1001' }, 'none'],
    [{ amount: '10.5' }, 'none'],
    [{ to: euros }, 'asking'],
    [{ to: euros, conversion: converted('300', '276') }, '276 at 0.92'],
    [{ to: euros, conversion: converted('30', '27.6') }, 'asking'],
    [{ to: euros, conversion: converted('300') }, 'failed'],
    [{ kind: 'withdraw', amount: '10.5', conversion: converted('10.5', '10.5') }, '10.5 at 0.92'],
    [{ kind: 'withdraw', from: cents, conversion: converted('3', '3') }, '3 at 0.0092'],
  ] as const)('%j: %s', (change, expected) => expect(seen(change as Partial<PaymentForm>)).toBe(expected));
});

it.each([
  ['a good amount', {}, true],
  ['an account that may not move money', { limits: { isAllowed: false, min: undefined, max: decimal(500) } }, false],
  ['nothing to move', { limits: { isAllowed: true, min: undefined, max: undefined } }, false],
  ['limits still unknown', { limits: undefined }, false],
  ['a withdrawal whose rate is on its way', { kind: 'withdraw' }, false],
  ['a withdrawal without a rate', { kind: 'withdraw', conversion: converted('300') }, false],
  ['the last fils', { kind: 'withdraw', amount: '500.125', limits: fils, conversion: converted('500.125', '1600') }, true],
  ['a transfer whose other amount is not known yet', { to: euros }, false],
])('can be confirmed with %s: %j %s', (_, change, expected) => expect(isReady(form(change as Partial<PaymentForm>))).toBe(expected));
