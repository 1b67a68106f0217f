import { currencySign, type MoneyUnit } from '../../accounts/model/account';
import { currencyDigits } from '../../core/currencyDigits';
import { type Decimal, decimal, parseDecimal, round, zero } from '../../core/decimal';
import { type AmountFault, amountFault, inSteps } from './amountFault';
import type { ConversionState } from './conversion';
import { fromCurrency, toCurrency } from './moneyUnit';
import type { MoneySource, PaymentLimits } from './paymentLimits';
import type { EndedPayment } from './payments';

/** `withdraw`: leaves the broker, `transfer`: goes to another account. */
type PaymentKind = 'withdraw' | 'transfer';

const one = decimal(1);

/** Transfers only accept whole units. */
const digitsIn = ({ kind, limits }: Pick<PaymentForm, 'kind' | 'limits'>): number =>
  kind === 'transfer' ? 0 : currencyDigits(limits?.currency ?? 'USD');

/** The input of a withdrawal or transfer. */
export interface PaymentForm<To extends MoneyUnit = MoneyUnit> {
  readonly kind: PaymentKind;
  readonly from: MoneySource;
  readonly to: To;
  /** Undefined while loading. */
  readonly limits: PaymentLimits | undefined;
  /** Why the limits could not be loaded. */
  readonly failure: unknown;
  /** As typed, in the sender's unit. */
  readonly amount: string;
  readonly conversion: ConversionState;
  /** The amount that arrives has changed since the user confirmed. */
  readonly isArrivalNew: boolean;
  /** Payments of this form that did not lead to a receipt: unclear ones, which keep their id, and those that were accepted earlier. */
  readonly ended: readonly EndedPayment[];
}

/** The amount that arrives, in the receiver's unit. */
type Arrival =
  | { readonly status: 'none' | 'asking' | 'failed' }
  | {
      readonly status: 'done';
      readonly amount: Decimal;
      /** Value of one unit of the sender in the receiver's. */
      readonly rate: Decimal | undefined;
      readonly commission: Decimal | undefined;
    };

export const amountOf = ({ amount }: Pick<PaymentForm, 'amount'>): Decimal => parseDecimal(amount) ?? zero;

export const boundsOf = (form: Pick<PaymentForm, 'kind' | 'limits'>) =>
  inSteps({ min: form.limits?.min, max: form.limits?.max }, digitsIn(form));

/** Whether money can be moved at all. Requires the limits. */
export const isPossible = (form: Pick<PaymentForm, 'kind' | 'limits'>): boolean =>
  form.limits?.isAllowed === true && (boundsOf(form).max?.gt(0) ?? false);

/** Whether an amount can be confirmed, now or once the limits are loaded. */
export const mayBePossible = (form: Pick<PaymentForm, 'kind' | 'limits' | 'failure'>): boolean =>
  form.failure === undefined && (!form.limits || isPossible(form));

export const faultOf = (form: Pick<PaymentForm, 'kind' | 'limits' | 'amount'>): AmountFault | undefined =>
  form.limits && amountFault(amountOf(form), form.limits, digitsIn(form));

/** Whether the broker would accept the amount. */
export const isAcceptable = (form: PaymentForm): boolean => isPossible(form) && amountOf(form).gt(0) && faultOf(form) === undefined;

/** Between accounts of one currency only cents have to be converted. Everything else needs the broker's rate and fee. */
export const needsRate = ({ kind, from, to }: Pick<PaymentForm, 'kind' | 'from' | 'to'>): boolean =>
  kind === 'withdraw' || from.currency !== to.currency;

export function arrivalOf(form: PaymentForm): Arrival {
  const { from, to, conversion } = form;
  const inUnits = (value: Decimal): Decimal => fromCurrency(toCurrency(value, from), to);
  if (!isAcceptable(form)) return { status: 'none' };
  if (!needsRate(form)) {
    return {
      status: 'done',
      amount: round(inUnits(amountOf(form)), currencyDigits(currencySign(to)), 'down'),
      rate: inUnits(one),
      commission: undefined,
    };
  }
  // Ignores the result for another amount.
  if (!conversion.request?.amount.eq(toCurrency(amountOf(form), from))) return { status: 'asking' };
  if (conversion.status !== 'done') return { status: conversion.status };
  const { rate, commission } = conversion.rate;
  return { status: 'done', amount: fromCurrency(conversion.amount, to), rate: rate && inUnits(rate), commission };
}

/** Whether the form can be submitted: the user has to see what will arrive. */
export const isReady = (form: PaymentForm): boolean => arrivalOf(form).status === 'done';
