import type { PaymentServiceProviderDetails } from './paymentServiceProvider';

/** What a reload or a visit to another page must not lose. */
export interface DepositDraft {
  readonly amount: string;
  /** Payment currency. */
  readonly currency: string | undefined;
  readonly fieldValues: Readonly<Record<string, string>>;
  /** The last deposit that was not paid when its payment page was open. */
  readonly transactionId?: string | undefined;
  /** The payment page is open: on a phone, the bank's app may close this one. */
  readonly isPaying?: boolean;
  /** The payment page, if it is open in a tab of its own, which outlives this page. */
  readonly tab?: { readonly url: string; readonly returnUrl: string } | undefined;
}

const secret = /card|cv[cvn]|passw|passcode|\bpin|secret|expir/i;

/** Payment services may ask for card data, which must not be stored. */
export const storableValues = (
  { fields }: Pick<PaymentServiceProviderDetails, 'fields'>,
  values: Readonly<Record<string, string>>,
): Readonly<Record<string, string>> =>
  Object.fromEntries(
    fields.filter(({ key, title }) => !secret.test(`${key} ${title.defaultValue}`)).map(({ key }) => [key, values[key] ?? '']),
  );
