import type { Clock } from '../clock';
import type { TradingAccount } from '../market/accounts';
import type { TradingEvent } from '../market/events';
import type { Pushes } from '../outside/pushes';
import type { Store } from './store';

export interface Notice {
  readonly source: string;
  readonly content: string;
  readonly link?: string | undefined;
  readonly account?: Pick<TradingAccount, 'number'> | undefined;
}

/** Notifies clients: adds an entry to their list, then sends a push to their devices. */
export class Notifier {
  readonly #store: Store;
  readonly #clock: Clock;
  readonly #pushes: Pushes;

  constructor(store: Store, clock: Clock, pushes: Pushes) {
    this.#store = store;
    this.#clock = clock;
    this.#pushes = pushes;
  }

  notify(clientId: string, { source, content, link, account }: Notice): void {
    const id = `n-${this.#store.next('notification')}`;
    this.#store.state.notifications.unshift({ id, clientId, date: this.#clock.now(), source, content, read: false });
    this.#pushes.sendToClient(clientId, {
      title: source,
      body: content,
      image: null,
      'trading-account': account?.number ?? null,
      landing: false,
      uniqueMessageId: id,
      link: link ?? null,
    });
  }

  /** Notifies clients of trades that changed without their request. */
  readonly notifyTrading = ({ kind, account, trade }: TradingEvent): void => {
    if (kind === 'marginCall') {
      this.notify(account.clientId, {
        source: 'Margin call',
        content: `Margin call on account ${account.number}. Add money or close trades.`,
        link: `/trading-accounts?highlight-account-id=${account.id}&highlight-trading-event-type=MarginCall`,
        account,
      });
      return;
    }
    const content = `${what[kind]}: ${trade?.lots.toFixed() ?? ''} ${trade?.symbol ?? ''} on account ${account.number}.`;
    const closed = trade && kind !== 'filled' ? `/history/${trade.id}` : '';
    this.notify(account.clientId, { source: 'Trading', content, link: `/${account.id}/portfolio${closed}`, account });
  };
}

const what = {
  stopOut: 'Closed by stop-out',
  stopLoss: 'Closed by stop loss',
  takeProfit: 'Closed by take profit',
  filled: 'Pending order filled',
} as const;
