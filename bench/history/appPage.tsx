import { createRoot } from 'react-dom/client';
import { BehaviorSubject, NEVER } from 'rxjs';
import { type AccountFigures, readAccount } from '../../src/accounts/model/account';
import { Database } from '../../src/backend/storage/database';
import { NamedStores } from '../../src/backend/storage/namedStores';
import { Logger } from '../../src/core/log/logger';
import { Services } from '../../src/core/services';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { HistoryList } from '../../src/money/history/HistoryList';
import { TransactionsService } from '../../src/money/model/transactionsService';
import { TransactionsStore } from '../../src/money/model/transactionsStore';
import { accountServices } from '../../src/testing/accountServices';

const hours = 3_600_000;
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Generates as many movements as the account's number says, about eight hours apart, in the API's format. */
const movement = (count: number, index: number) => ({
  id: `tx-${count - index}`,
  amount: '100.00',
  date: new Date(Date.UTC(2026, 0) - index * 8 * hours).toISOString(),
  currency: 'USD',
  type: index % 3,
  typeName: 'Deposit',
  typeNameLocalization: { key: 'transaction_type_name_deposit' },
  status: index % 7 === 0 ? 5 : 2,
  statusName: 'Paid',
  statusNameLocalization: { key: 'transaction_status_name_paid' },
  accountCurrency: 'USD',
  usdAmount: '100.00',
  accountNumber: String(count),
  title: 'Visa / Mastercard',
  from: '',
  fromText: 'Visa / Mastercard',
  to: String(count),
  toText: 'Trading account',
});

const account = (count: number) =>
  readAccount({
    ...{ id: String(count), tradingAccountNumber: String(count), currency: 'USD', group: 'bench', tradingAccountType: 0 },
    ...{ serverId: '1', serverType: 1, enabled: true },
  });

const log = new Logger('common', 'none', []);
const stores = new NamedStores(new Database(log), log);
const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
await texts.use({ language: 'en' });

/** The app's service with the browser's real database; only the network is simulated. */
export const startService = () =>
  new TransactionsService({
    client: {
      send: async ({ query = {} }, read) => {
        const [total, pageNumber, pageSize] = [query.tradingAccountNumber, query.pageNum, query.pageSize].map(Number) as [
          number,
          number,
          number,
        ];
        await wait(2);
        const start = (pageNumber - 1) * pageSize;
        const result = Array.from({ length: Math.min(pageSize, total - start) }, (_, i) => movement(total, start + i));
        return read({ page: { pageNumber, pageSize, total }, result });
      },
    },
    store: new TransactionsStore(stores.open('TransactionsPersistent'), log),
    accounts: { figures: () => new BehaviorSubject<AccountFigures | undefined>(undefined), refresh: async () => undefined },
    wakeUps: NEVER,
    log,
  });

/** Shows a history as long as the account's number says; returns a function that removes it. */
export function openHistory(root: HTMLElement, service: TransactionsService, count: number): () => void {
  const page = createRoot(root);
  page.render(
    <TextsProvider texts={texts}>
      <Services container={accountServices()}>
        <HistoryList
          list={service.list(account(count), 'all')}
          account={account(count)}
          month={undefined}
          onMonth={() => undefined}
          onOpen={() => undefined}
          onLoad={({ list }) => list.revalidate()}
        />
      </Services>
    </TextsProvider>,
  );
  return () => page.unmount();
}

export const isRead = (service: TransactionsService, count: number): boolean =>
  service.list(account(count), 'all').states.value.data?.older === 0;
