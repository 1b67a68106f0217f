import { HttpClient } from '../backend/http/client';
import { NamedStores } from '../backend/storage/namedStores';
import type { Feature } from '../core/feature';
import { Loggers } from '../core/loggers';
import { TradingHubKey } from '../trading/model/tradingHub';
import { MoneySender } from './model/moneySender';
import { TransactionsService } from './model/transactionsService';
import { TransactionsStore } from './model/transactionsStore';

export const money: Feature = {
  name: 'Money',
  register(container) {
    const loggers = container.get(Loggers);

    container.singleton(
      TransactionsService,
      () =>
        new TransactionsService({
          client: container.get(HttpClient),
          store: new TransactionsStore(container.get(NamedStores).open('TransactionsPersistent')),
          events: container.get(TradingHubKey).events,
          log: loggers.get('serviceTransactions'),
        }),
    );
    container.singleton(
      MoneySender,
      () => new MoneySender({ transactions: container.get(TransactionsService), log: loggers.get('serviceTransactions') }),
    );
  },
};
