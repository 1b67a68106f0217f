import { BehaviorSubject, EMPTY, NEVER } from 'rxjs';
import { readAccount } from '../../src/accounts/model/account';
import { hubConnector } from '../../src/backend/hub/hubSocket';
import type { Logger } from '../../src/core/log/logger';
import { AccountSockets } from '../../src/trading/model/accountSockets';
import type { QuoteBook } from '../../src/trading/model/quotes/quoteBook';
import { quoteSocket } from '../../src/trading/model/quotes/quoteSocket';

export const account = readAccount({
  id: '1',
  tradingAccountNumber: '500001',
  currency: 'USD',
  group: 'bench',
  tradingAccountType: 0,
  serverId: '1',
  serverType: 1,
  enabled: true,
});

/** The app's connection to the broker, with its own socket. */
export function appHub(quotes: QuoteBook, log: Logger): AccountSockets {
  const endpoints = { hubUrl: () => `${location.origin}/hub`, lookAgain: async () => undefined };
  const tokens = { userToken: async () => 'token', expire: () => undefined };
  return new AccountSockets({
    accounts: {
      accounts: new BehaviorSubject<readonly (typeof account)[]>([account]),
      active: new BehaviorSubject<typeof account | undefined>(account),
    },
    settings: { read: async () => ({ favourites: [], quotePeriod: undefined, orderPeriod: undefined }) },
    connector: () => hubConnector({ endpoints, hub: ['trading', '1', 'trade'], tokens, socket: quoteSocket }),
    quotes,
    wakeUps: EMPTY,
    isVisible$: NEVER,
    isOnline: () => true,
    defaultQuotePeriod: 500,
    log,
  });
}
