import { type Decimal, parseDecimal } from '../../core/decimal';
import type { MoneyNotice } from '../../verification/model/moneyRules';
import type { ConversionState } from '../model/conversion';
import type { PaymentCurrency } from '../model/currency';
import type { PaymentServiceProviderDetails } from './paymentServiceProvider';

/** The input of a deposit form. */
export interface DepositFormData {
  readonly provider: PaymentServiceProviderDetails;
  readonly paymentCurrency: PaymentCurrency | undefined;
  /** As typed, in the account's currency. */
  readonly amount: string;
  /** The amount to pay, together with the amount it was calculated from. */
  readonly conversion: ConversionState;
  /** The fields of the new currency are loading. */
  readonly isChangingCurrency: boolean;
  readonly fieldValues: Readonly<Record<string, string>>;
  /** Why the broker refused the deposit after the submit. */
  readonly notice: MoneyNotice | undefined;
}

/** The limit that the amount exceeds. */
export function brokenLimit(
  amount: string,
  { minAmount, maxAmount }: Pick<PaymentServiceProviderDetails, 'minAmount' | 'maxAmount'>,
): { readonly kind: 'min' | 'max'; readonly limit: Decimal } | undefined {
  const typed = parseDecimal(amount);
  if (typed?.gt(maxAmount)) return { kind: 'max', limit: maxAmount };
  return typed?.lt(minAmount) ? { kind: 'min', limit: minAmount } : undefined;
}

type Filled = Pick<DepositFormData, 'amount' | 'provider' | 'paymentCurrency' | 'conversion' | 'isChangingCurrency' | 'fieldValues'>;

/** Requires all fields, and a payment amount that belongs to the typed one. */
export function isDepositFormComplete(data: Filled): boolean {
  const { amount, provider, paymentCurrency, conversion, isChangingCurrency, fieldValues } = data;
  const typed = parseDecimal(amount);
  return (
    typed?.gt(0) === true &&
    brokenLimit(amount, provider) === undefined &&
    !isChangingCurrency &&
    conversion.status === 'done' &&
    conversion.request.amount.eq(typed) &&
    conversion.request.toCurrency === paymentCurrency?.code &&
    provider.fields.every(({ key, required }) => !required || Boolean(fieldValues[key]?.trim()))
  );
}

/** Field values: the user's input where the fields are the same, else the provider's defaults. */
export function fieldValuesOf(
  { fields }: Pick<PaymentServiceProviderDetails, 'fields'>,
  before: Readonly<Record<string, string>> = {},
): Readonly<Record<string, string>> {
  return Object.fromEntries(
    fields.map(({ key, type, values, defaultValue }) => {
      const own = before[key];
      const fits = own !== undefined && (type !== 'dropDownList' || values.some((option) => option.key === own));
      return [key, fits ? own : defaultValue];
    }),
  );
}
