import { type Decimal, parseDecimal } from '../../core/decimal';
import type { MoneyNotice } from '../../verification/model/moneyRules';
import type { ConversionState } from '../model/conversion';
import type { PaymentCurrency } from '../model/currency';
import type { PaymentServiceProviderDetails } from './paymentServiceProvider';

/** What a deposit is made of, as far as it is filled in. */
export interface DepositFormData {
  readonly provider: PaymentServiceProviderDetails;
  readonly paymentCurrency: PaymentCurrency | undefined;
  /** In the account's currency, as typed. */
  readonly amount: string;
  /** The amount to pay, beside the amount that it belongs to. */
  readonly conversion: ConversionState;
  /** Another currency was chosen, and what the provider asks for in it is on its way. */
  readonly isChangingCurrency: boolean;
  readonly fieldValues: Readonly<Record<string, string>>;
  /** Why there will be no deposit, as the broker said after the form was sent. */
  readonly notice: MoneyNotice | undefined;
}

/** The limit that the amount breaks. */
export function brokenLimit(
  amount: string,
  { minAmount, maxAmount }: Pick<PaymentServiceProviderDetails, 'minAmount' | 'maxAmount'>,
): { readonly kind: 'min' | 'max'; readonly limit: Decimal } | undefined {
  const typed = parseDecimal(amount);
  if (typed?.gt(maxAmount)) return { kind: 'max', limit: maxAmount };
  return typed?.lt(minAmount) ? { kind: 'min', limit: minAmount } : undefined;
}

type Filled = Pick<DepositFormData, 'amount' | 'provider' | 'paymentCurrency' | 'conversion' | 'isChangingCurrency' | 'fieldValues'>;

/** Only a pair of amounts that belongs together may be sent, and all that the provider needs. */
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

/** What stands in the provider's fields: the client's own values where the fields are the same, else the provider's. */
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
