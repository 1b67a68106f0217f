import type { Purse } from '../clients/money';
import type { Client } from '../clients/state';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import type { TradingAccount } from '../market/accounts';
import type { Market } from '../market/market';
import { ownAccount } from './tradingAccounts';

const wallet = 2;

/** Returns the client's own account named in a field. */
export function accountOf(market: Market, client: Client, fields: Fields, name: string): TradingAccount {
  const account = ownAccount(market.ledger.accountsOf(client.id), fields.integer(name));
  if (!account) throw Failure.field(name, 'account_not_found');
  return account;
}

/** Source of the money: the e-wallet or an account. */
export const purseOf = (market: Market, client: Client, fields: Fields): Purse =>
  fields.oneOf('fromType', [1, wallet]) === wallet ? 'wallet' : accountOf(market, client, fields, 'fromAccountNumber');
