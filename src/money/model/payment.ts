import { isObject, type JsonObject } from '../../core/wire/json';

/** A withdrawal or transfer and its request, as plain JSON: it has to survive a reload. */
export interface Payment {
  /** Its name in messages, such as "Withdrawal of 42 USD to Neteller". */
  readonly name: string;
  /** The account whose history will contain it. */
  readonly accountId: string;
  /** All accounts whose balance it changes. */
  readonly accountNumbers: readonly string[];
  readonly path: string;
  readonly body: JsonObject;
}

/** Whether the previous page has passed a payment. */
export const isPayment = (value: unknown): value is Payment => isObject(value) && 'accountNumbers' in value && 'body' in value;

/** A payment that the user confirms, and how to read the broker's answer to it. */
export interface PaymentRequest<Answer> {
  readonly payment: Payment;
  readonly read: (json: unknown) => Answer;
  /** The form will open a receipt: until the user has read it, the next start reports the payment. */
  readonly hasReceipt?: boolean | undefined;
}
