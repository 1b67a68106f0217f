import type { Decimal } from '../../core/decimal';
import { optionalText, required } from '../../core/wire/json';
import { readCurrencyCode } from '../../core/wire/readCurrencyCode';
import { optionalDecimal } from '../../core/wire/readDecimal';
import { given } from './user';

export interface Wallet {
  readonly id: string;
  readonly balance: Decimal | undefined;
  readonly currency: string;
}

/** Undefined if the response is empty. */
export function readWallet(json: unknown): Wallet | undefined {
  if (json === undefined || json === null || json === '') return undefined;
  const map = required(json, 'map', 'readWallet');
  return {
    id: given(optionalText(map.id, 'readWallet'), 'id'),
    balance: optionalDecimal(map.balance, 'readWallet'),
    currency: readCurrencyCode(map.currency, 'readWallet'),
  };
}
