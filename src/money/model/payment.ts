import { type JsonObject, required, requiredEnum, requiredList } from '../../core/wire/json';

const paymentTypes = ['withdraw', 'transfer'] as const;

/** A confirmed withdrawal or transfer and its request, as plain JSON: it has to survive a reload. */
export interface Payment {
  readonly type: (typeof paymentTypes)[number];
  /** Its name in messages, such as "Withdrawal of 42 USD to Neteller". */
  readonly name: string;
  /** The account whose history will contain it. */
  readonly accountId: string;
  /** All accounts whose balance it changes. */
  readonly accountNumbers: readonly string[];
  readonly path: string;
  readonly body: JsonObject;
}

/** A payment that was sent and not answered yet. */
export interface SentPayment {
  readonly id: string;
  /** Milliseconds since 1970. */
  readonly sentAt: number;
  readonly payment: Payment;
}

export function readSentPayment(value: unknown): SentPayment {
  const json = required(JSON.parse(required(value, 'string')), 'map');
  const payment = required(json.payment, 'map');
  return {
    id: required(json.id, 'string'),
    sentAt: required(json.sentAt, 'int'),
    payment: {
      type: requiredEnum(paymentTypes.indexOf(payment.type as Payment['type']), paymentTypes),
      name: required(payment.name, 'string'),
      accountId: required(payment.accountId, 'string'),
      accountNumbers: requiredList(payment.accountNumbers, (number) => required(number, 'string')),
      path: required(payment.path, 'string'),
      body: required(payment.body, 'map'),
    },
  };
}
