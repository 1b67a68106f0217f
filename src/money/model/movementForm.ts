import type { MoneyUnit } from '../../accounts/model/account';
import { type Decimal, decimal, parseDecimal, round, zero } from '../../core/decimal';
import { type AmountFault, amountFault, inSteps } from './amountFault';
import type { ConversionState } from './conversion';
import { currencyCode, fromCurrency, toCurrency } from './moneyUnit';
import type { MoneySource, MovementLimits } from './movementLimits';

/** How money leaves: out of the broker's house, or to another account in it. */
export type MovementKind = 'withdraw' | 'transfer';

const one = decimal(1);

/** The broker moves only whole units between accounts. */
const digits: Readonly<Record<MovementKind, number>> = { withdraw: 2, transfer: 0 };

/** What a client fills in to move money away from an account. */
export interface MovementForm<To extends MoneyUnit = MoneyUnit> {
  readonly kind: MovementKind;
  readonly from: MoneySource;
  readonly to: To;
  /** None while the broker is asked. */
  readonly limits: MovementLimits | undefined;
  /** Why they could not be had. */
  readonly failure: unknown;
  /** In the unit of what it leaves, as it is typed. */
  readonly amount: string;
  readonly conversion: ConversionState;
}

/** What comes of the amount on the other side, in the receiver's unit. */
type Arrival =
  | { readonly status: 'none' | 'asking' | 'failed' }
  | {
      readonly status: 'done';
      readonly amount: Decimal;
      /** What one unit of the sender is in the receiver's. */
      readonly rate: Decimal | undefined;
      readonly commission: Decimal | undefined;
    };

export const amountOf = ({ amount }: Pick<MovementForm, 'amount'>): Decimal => parseDecimal(amount) ?? zero;

export const boundsOf = ({ kind, limits }: Pick<MovementForm, 'kind' | 'limits'>) =>
  inSteps({ least: limits?.least, most: limits?.most }, digits[kind]);

/** Whether anything may be moved at all; only asked when the limits are known. */
export const isPossible = (form: Pick<MovementForm, 'kind' | 'limits'>): boolean =>
  form.limits?.isAllowed === true && (boundsOf(form).most?.gt(0) ?? false);

/** Whether there is an amount to confirm, or may still be. */
export const isOpen = (form: Pick<MovementForm, 'kind' | 'limits' | 'failure'>): boolean =>
  form.failure === undefined && (!form.limits || isPossible(form));

export const faultOf = (form: Pick<MovementForm, 'kind' | 'limits' | 'amount'>): AmountFault | undefined =>
  form.limits && amountFault(amountOf(form), form.limits, digits[form.kind]);

/** An amount that the broker would take. */
export const isAcceptable = (form: MovementForm): boolean => isPossible(form) && amountOf(form).gt(0) && faultOf(form) === undefined;

/** Between accounts of one currency only cents have to be counted. For everything else the broker's rate decides, and what it takes for itself. */
export const needsRate = ({ kind, from, to }: Pick<MovementForm, 'kind' | 'from' | 'to'>): boolean =>
  kind === 'withdraw' || currencyCode(from) !== currencyCode(to);

export function arrivalOf(form: MovementForm): Arrival {
  const { from, to, conversion } = form;
  const inUnits = (value: Decimal): Decimal => fromCurrency(toCurrency(value, from), to);
  if (!isAcceptable(form)) return { status: 'none' };
  if (!needsRate(form)) {
    return { status: 'done', amount: round(inUnits(amountOf(form)), 2, 'down'), rate: inUnits(one), commission: undefined };
  }
  // An answer for another amount is none.
  if (!conversion.request?.amount.eq(toCurrency(amountOf(form), from))) return { status: 'asking' };
  if (conversion.status !== 'done') return { status: conversion.status };
  const { rate, commission } = conversion.rate;
  return { status: 'done', amount: fromCurrency(conversion.amount, to), rate: rate && inUnits(rate), commission };
}

/** The client may confirm. A withdrawal need not wait for the rate, as long as there is one. */
export function isReady(form: MovementForm): boolean {
  const { status } = arrivalOf(form);
  return status === 'done' || (status === 'asking' && form.kind === 'withdraw');
}
