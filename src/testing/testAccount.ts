import { readAccount, type TradingAccount } from '../accounts/model/account';

/** An account as the broker sends it; a test names what matters to it. */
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
