import { readAccount, type TradingAccount } from '../accounts/model/account';

/** An account in the broker's format, with the given changes. */
export const accountJson = (changes: object = {}) => ({
  id: '1',
  tradingAccountNumber: '500001',
  currency: 'USD',
  group: 'live',
  tradingAccountType: 0,
  serverId: '1',
  serverType: 1,
  enabled: true,
  ...changes,
});

export const testAccount = (changes?: object): TradingAccount => readAccount(accountJson(changes));
