import { currencyDigits } from '../../core/currencyDigits';
import { type Decimal, parseDecimal, round } from '../../core/decimal';
import type { MoneyNotice } from '../../verification/model/moneyRules';
import type { ConversionState } from '../model/conversion';
import type { PaymentCurrency } from '../model/currency';
import type { PaymentServiceProviderDetails } from './paymentServiceProvider';

/** The input of a deposit form. */
export interface DepositFormData {
  readonly provider: PaymentServiceProviderDetails;
  readonly paymentCurrency: PaymentCurrency;
  /** As typed, in the account's currency. */
  readonly amount: string;
  /** The amount to pay, together with the amount it was calculated from. */
  readonly conversion: ConversionState;
  /** The fields of the new currency are loading. */
  readonly isChangingCurrency: boolean;
  readonly fieldValues: Readonly<Record<string, string>>;
  /** The amount to pay has changed since the user saw it: they have to confirm it again. */
  readonly isPriceNew: boolean;
  /** The submit takes unusually long, because the broker does not respond. */
  readonly isLate: boolean;
  /** Why the user cannot deposit by this method. */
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

/** Whether the amount has decimals that the account's currency lacks, such as those of yen. */
export function hasFraction(amount: string, { accountCurrency }: Pick<PaymentServiceProviderDetails, 'accountCurrency'>): boolean {
  const typed = parseDecimal(amount);
  return typed?.eq(round(typed, currencyDigits(accountCurrency.code))) === false;
}

type Filled = Pick<DepositFormData, 'amount' | 'provider' | 'paymentCurrency' | 'conversion' | 'isChangingCurrency' | 'fieldValues'>;

/** Whether the user may submit. The amount to pay may still be loading. */
export function canConfirmDeposit({ amount, provider, conversion, isChangingCurrency, fieldValues }: Filled): boolean {
  return (
    parseDecimal(amount)?.gt(0) === true &&
    brokenLimit(amount, provider) === undefined &&
    !hasFraction(amount, provider) &&
    !isChangingCurrency &&
    (conversion.status === 'asking' || conversion.status === 'done') &&
    provider.fields.every(({ key, required }) => !required || Boolean(fieldValues[key]?.trim()))
  );
}

/** Also requires a payment amount that belongs to the typed one. */
export function isDepositFormComplete(data: Filled): boolean {
  const { amount, paymentCurrency, conversion } = data;
  const typed = parseDecimal(amount);
  return (
    canConfirmDeposit(data) &&
    conversion.status === 'done' &&
    typed?.eq(conversion.request.amount) === true &&
    conversion.request.toCurrency === paymentCurrency.code
  );
}

/** The user's input where the fields are the same, else the provider's defaults. A list has no value that it does not show. */
export function fieldValuesOf(
  { fields }: Pick<PaymentServiceProviderDetails, 'fields'>,
  before: Readonly<Record<string, string>> = {},
): Readonly<Record<string, string>> {
  return Object.fromEntries(
    fields.map(({ key, type, values, defaultValue, required }) => {
      const isOption = (value?: string): boolean => values.some((option) => option.key === value) || (value === '' && !required);
      const fits = (value?: string): boolean => (type === 'dropDownList' ? isOption(value) : value !== undefined);
      return [key, [before[key], defaultValue].find(fits) ?? ''];
    }),
  );
}
