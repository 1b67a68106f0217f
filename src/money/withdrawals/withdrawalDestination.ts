import type { L10NMessage } from '../../core/failures';
import { isObject, optionalList, optionalText, required } from '../../core/wire/json';
import { readCurrencyCode } from '../../core/wire/readCurrencyCode';
import { readMessage } from '../../core/wire/readMessage';

interface WithdrawalDestinationParameter {
  readonly title: L10NMessage;
  readonly value: string | undefined;
}

/** A verified bank account or wallet for withdrawals. */
export interface WithdrawalDestination {
  /** Type of the destination; sent with the withdrawal. */
  readonly key: string;
  readonly title: L10NMessage;
  /** Currency in which the money arrives. */
  readonly currency: string;
  readonly parameters: readonly WithdrawalDestinationParameter[];
}

export function readWithdrawalDestination(value: unknown): WithdrawalDestination {
  const json = required(value, 'map', 'destination');
  return {
    key: required(json.key, 'string', 'key'),
    title: readMessage(json.title, json.titleLocalization),
    currency: readCurrencyCode(json.currency),
    parameters: (optionalList(json.parameters, (parameter) => parameter, 'parameters') ?? []).flatMap((parameter) =>
      parameter === null ? [] : [readParameter(parameter)],
    ),
  };
}

function readParameter(value: unknown): WithdrawalDestinationParameter {
  const json = required(value, 'map', 'parameters');
  const text = optionalText(json.value, 'value');
  // Some responses contain the string "null" instead of an empty value.
  return { title: readMessage(json.title, json.titleLocalization), value: text === 'null' ? undefined : text };
}

/** Whether the previous page has passed a destination. */
export const isWithdrawalDestination = (value: unknown): value is WithdrawalDestination =>
  isObject(value) && 'key' in value && 'currency' in value && 'parameters' in value;
