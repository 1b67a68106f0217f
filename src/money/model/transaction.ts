import type { L10NMessage } from '../../core/failures';
import { keysOf } from '../../core/keysOf';
import { type JsonObject, optional, optionalList, optionalText, optionalTime, required, requiredTime } from '../../core/wire/json';
import { optionalDecimal } from '../../core/wire/readDecimal';
import { readMessage } from '../../core/wire/readMessage';
import { readCurrency } from './currency';

const transactionTypes = {
  /** Only for requests: all types. */
  all: -2,
  undefined: -1,
  deposit: 0,
  withdraw: 1,
  transfer: 2,
  bonus: 3,
  rebate: 4,
  credit: 5,
  pamm: 6,
} as const;

const transactionSubtypes = {
  undefined: -1,
  wireTransfer: 1,
  teda: 2,
  onlinePayment: 3,
  rebate: 4,
  profit: 5,
  creditWithdrawal: 6,
  advancedOperation: 8,
  eWalletWithdrawalCancel: 9,
  missingDeposit: 10,
  withdrawalCancel: 11,
  copyTrading: 12,
} as const;

const transactionStatuses = {
  undefined: -1,
  unpaid: 0,
  inProgress: 1,
  paid: 2,
  failed: 4,
  rejected: 5,
  cancelled: 6,
  csReview: 7,
  csApproved: 8,
  financeApproved: 9,
  financeRejected: 10,
} as const;

export type TransactionType = keyof typeof transactionTypes;
export type TransactionStatus = keyof typeof transactionStatuses;

export const numberOfType = (type: TransactionType): number => transactionTypes[type];

/** Reads and writes a value. The device stores the same format as the broker sends. */
interface Field<Value> {
  read(json: JsonObject, key: string): Value | undefined;
  write(value: Value, key: string): JsonObject;
}

type Fields = Readonly<Record<string, Field<unknown>>>;
type Read<Of extends Fields> = { readonly [Key in keyof Of]: Of[Key] extends Field<infer Value> ? Value | undefined : never };

const field = <Value>(read: (value: unknown, key: string) => Value | undefined, write: (value: Value) => unknown): Field<Value> => ({
  read: (json, key) => read(json[key], key),
  write: (value, key) => ({ [key]: write(value) }),
});

const text = field(optionalText, String);
const amount = field(optionalDecimal, String);
const time = field(optionalTime, (value) => value.toISOString());
const currency = field(readCurrency, ({ code }) => code);

/** Undefined for numbers that this version does not know. */
const oneOf = <Member extends string>(members: Readonly<Record<Member, number>>): Field<Member> =>
  field(
    (value, key) => {
      const number = optional(value, 'int', key);
      return keysOf(members).find((member) => members[member] === number);
    },
    (member) => members[member],
  );

/** The English text is stored under the key itself, its translation key in a record next to it. */
const name: Field<L10NMessage> = {
  read: (json, key) => {
    const localization = optional(json[`${key}Localization`], 'map', key);
    return localization && readMessage(json[key], localization);
  },
  write: ({ l10NKey, defaultValue }, key) => ({ [key]: defaultValue, [`${key}Localization`]: { key: l10NKey } }),
};

const transactionType = oneOf(transactionTypes);
const transactionStatus = oneOf(transactionStatuses);
const sides = { to: text, toText: text, from: text, fromText: text };

const recordFields = {
  id: text,
  amount,
  date: time,
  currency,
  type: transactionType,
  typeName: name,
  status: transactionStatus,
  statusName: name,
  accountCurrency: currency,
  /** In the account's unit, not in dollars. Negative if money has left the account. */
  usdAmount: amount,
  accountNumber: text,
  subType: oneOf(transactionSubtypes),
  subTypeName: name,
  title: text,
  ...sides,
};

const changeFields = {
  date: time,
  toStatus: transactionStatus,
  toStatusName: name,
  fromStatus: transactionStatus,
  fromStatusName: name,
};

const readFields = <Of extends Fields>(fields: Of, json: JsonObject): Read<Of> =>
  Object.fromEntries(Object.entries(fields).map(([key, field]) => [key, field.read(json, key)])) as Read<Of>;

const writeFields = <Of extends Fields>(fields: Of, record: Partial<Read<Of>>): JsonObject =>
  Object.assign({}, ...Object.entries(fields).map(([key, field]) => (record[key] === undefined ? {} : field.write(record[key], key))));

/** A step in the progress of a transaction. */
type TransactionStatusChange = Read<typeof changeFields>;

const processLog: Field<readonly TransactionStatusChange[]> = field(
  (value, key) => optionalList(value, (item) => readFields(changeFields, required(item, 'map', key)), key),
  (changes) => changes.map((change) => writeFields(changeFields, change)),
);

/** Details may have the name of their type under either key. */
const typeText: Field<string> = { ...text, read: ({ typeText, typeName }, key) => optionalText(typeText ?? typeName, key) };

const detailsFields = {
  id: text,
  amount,
  date: time,
  currency,
  type: transactionType,
  typeText,
  status: transactionStatus,
  statusText: text,
  accountCurrency: currency,
  /** In the account's unit, too. */
  usdAmount: amount,
  processLog,
  number: text,
  ...sides,
};

/** A transaction in the history list. */
export interface TransactionRecord extends Omit<Read<typeof recordFields>, 'id' | 'date' | 'status'> {
  readonly id: string;
  readonly date: Date;
  readonly status: TransactionStatus;
}

/** A transaction with its progress. */
export interface TransactionDetails extends Omit<Read<typeof detailsFields>, 'id'> {
  readonly id: string;
}

export function readTransaction(value: unknown): TransactionRecord {
  const json = required(value, 'map', 'transaction');
  return {
    ...readFields(recordFields, json),
    id: required(optionalText(json.id, 'id'), 'string', 'id'),
    date: requiredTime(json.date, 'date'),
    status: transactionStatus.read(json, 'status') ?? 'undefined',
  };
}

export const writeTransaction = (record: TransactionRecord): JsonObject => writeFields(recordFields, record);

export function readTransactionDetails(value: unknown): TransactionDetails {
  const json = required(value, 'map', 'transaction');
  return { ...readFields(detailsFields, json), id: required(optionalText(json.id, 'id'), 'string', 'id') };
}

/** Details made from a list entry, with the current status only. */
export const detailsOf = ({ typeName, status, statusName, date, ...record }: TransactionRecord): TransactionDetails => ({
  ...record,
  date,
  status,
  typeText: typeName?.defaultValue,
  statusText: statusName?.defaultValue,
  processLog: [{ date, toStatus: status, toStatusName: statusName, fromStatus: undefined, fromStatusName: undefined }],
  number: undefined,
});

export const writeTransactionDetails = (details: TransactionDetails): JsonObject => writeFields(detailsFields, details);

interface PagingInfo {
  /** Starts at 1. */
  readonly pageNumber: number;
  readonly pageSize: number;
  readonly total: number;
}

export function readPagingInfo(value: unknown): PagingInfo {
  const json = required(value, 'map', 'page');
  const number = (key: keyof PagingInfo): number => required(json[key], 'int', key);
  return { pageNumber: number('pageNumber'), pageSize: number('pageSize'), total: number('total') };
}

export interface PagedTransactions {
  readonly pageInfo: PagingInfo;
  readonly transactions: readonly TransactionRecord[];
}

export function readPagedTransactions(value: unknown): PagedTransactions {
  const json = required(value, 'map', 'transactions');
  return {
    pageInfo: readPagingInfo(json.page ?? json.pagingData),
    transactions: optionalList(json.result, readTransaction, 'result') ?? [],
  };
}
