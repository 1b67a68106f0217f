import type { Movement } from '../clients/state';
import { isoTime } from '../isoTime';
import { translated } from './translated';

type Name = readonly [title: string, key: string];

const types = new Map<number, Name>([
  [0, ['Deposit', 'deposit']],
  [1, ['Withdrawal', 'withdrawal']],
  [2, ['Transfer', 'inter_account_transfer']],
  [3, ['Bonus', 'bonus']],
  [4, ['Rebate', 'rebate']],
]);

const subTypes = new Map<number, Name>([
  [1, ['Wire transfer', 'wire_transfer']],
  [3, ['Online payment', 'online_payment']],
  [4, ['Rebate', 'rebate']],
]);

const statuses = new Map<number, Name>([
  [0, ['Unpaid', 'unpaid']],
  [1, ['In progress', 'in_progress']],
  [2, ['Paid', 'paid']],
  [4, ['Failed', 'failed']],
  [5, ['Rejected', 'rejected']],
  [6, ['Cancelled', 'cancelled']],
  [7, ['CS review', 'cs_review']],
  [8, ['CS approved', 'cs_approved']],
  [9, ['Approved', 'finance_approved']],
  [10, ['Rejected', 'finance_rejected']],
]);

const nameOf = (names: ReadonlyMap<number, Name>, number: number): Name => names.get(number) ?? ['Undefined', 'undefined'];

/** An entry of an account's history. */
export function movementJson(movement: Movement, accountCurrency: string, language: string): object {
  const [[type, typeKey], [subType, subTypeKey]] = [nameOf(types, movement.type), nameOf(subTypes, movement.subType)];
  const [status, statusKey] = nameOf(statuses, movement.status);
  return {
    id: movement.id,
    amount: movement.amount,
    date: isoTime(movement.date),
    currency: movement.currency,
    type: movement.type,
    typeName: type,
    typeNameLocalization: { key: `transaction_type_name_${typeKey}` },
    status: movement.status,
    statusName: status,
    statusNameLocalization: { key: `transaction_status_name_${statusKey}` },
    accountCurrency,
    usdAmount: movement.accountAmount,
    accountNumber: movement.accountNumber,
    subType: movement.subType,
    subTypeName: subType,
    subTypeNameLocalization: { key: `transaction_subtype_name_${subTypeKey}` },
    title: translated(movement.title, language),
    ...sides(movement, language),
  };
}

/** A movement with its status log. */
export function movementDetailsJson(movement: Movement, accountCurrency: string, language: string): object {
  return {
    id: movement.id,
    number: `C-${movement.id.replace(/\D/g, '').padStart(6, '0')}`,
    amount: movement.amount,
    date: isoTime(movement.date),
    currency: movement.currency,
    type: movement.type,
    typeText: nameOf(types, movement.type)[0],
    status: movement.status,
    statusText: nameOf(statuses, movement.status)[0],
    accountCurrency,
    usdAmount: movement.accountAmount,
    ...sides(movement, language),
    processLog: movement.log.map(({ date, from, to }) => ({ date: isoTime(date), ...statusJson('from', from), ...statusJson('to', to) })),
  };
}

function sides({ from, fromText, to, toText }: Movement, language: string): object {
  return { from, fromText: translated(fromText, language), to, toText: translated(toText, language) };
}

function statusJson(side: 'from' | 'to', status: number): object {
  const [title, key] = nameOf(statuses, status);
  return {
    [`${side}Status`]: status,
    [`${side}StatusName`]: title,
    [`${side}StatusNameLocalization`]: { key: `transaction_status_name_${key}` },
  };
}
