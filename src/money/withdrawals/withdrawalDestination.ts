import type { L10NMessage } from '../../core/failures';
import { isObject, optionalList, optionalText, required } from '../../core/wire/json';
import { readMessage } from '../../core/wire/readMessage';

interface WithdrawalDestinationParameter {
  readonly title: L10NMessage;
  readonly value: string | undefined;
}

/** Where the client may withdraw to: a bank account or a wallet that was checked before. */
export interface WithdrawalDestination {
  /** Its kind; sent with a withdrawal. */
  readonly key: string;
  readonly title: L10NMessage;
  /** In which the money arrives. */
  readonly currency: string;
  readonly parameters: readonly WithdrawalDestinationParameter[];
}

export function readWithdrawalDestination(value: unknown): WithdrawalDestination {
  const json = required(value, 'map', 'destination');
  return {
    key: required(json.key, 'string', 'key'),
    title: readMessage(json.title, json.titleLocalization),
    currency: required(json.currency, 'string', 'currency').toUpperCase(),
    parameters: (optionalList(json.parameters, (parameter) => parameter, 'parameters') ?? []).flatMap((parameter) =>
      parameter === null ? [] : [readParameter(parameter)],
    ),
  };
}

function readParameter(value: unknown): WithdrawalDestinationParameter {
  const json = required(value, 'map', 'parameters');
  const text = optionalText(json.value, 'value');
  // Some answers write an empty value as a word.
  return { title: readMessage(json.title, json.titleLocalization), value: text === 'null' ? undefined : text };
}

/** Whether a page was handed a destination by the one before. */
export const isWithdrawalDestination = (value: unknown): value is WithdrawalDestination =>
  isObject(value) && 'key' in value && 'currency' in value && 'parameters' in value;
