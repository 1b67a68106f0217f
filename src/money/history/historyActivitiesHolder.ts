import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { TransactionRecord, TransactionType } from '../model/transaction';
import type { TransactionList } from '../model/transactionList';

type HistoryActivitiesEvent =
  | {
      readonly type: 'Load' | 'Refreshed' | 'ReloadErrorEvent';
      readonly list: TransactionList;
    }
  | { readonly type: 'KindChanged'; readonly kind: TransactionType }
  /** Opens the month picker, or clears the month filter. */
  | { readonly type: 'MonthGroupPushed'; readonly date: Date }
  /** Without a date the picker was closed without a choice. */
  | { readonly type: 'AddDateFilter'; readonly date?: Date }
  | { readonly type: 'DateFilterChanged'; readonly start: Date | undefined }
  | { readonly type: 'ItemPushed'; readonly record: TransactionRecord };

interface HistoryActivitiesData {
  readonly kind: TransactionType;
  /** Month filter. */
  readonly month: Date | undefined;
  /** Initial month of the picker while it is open. */
  readonly asked: Date | undefined;
}

interface Services {
  /** The user can switch to another account on the page. */
  readonly accountId: () => string;
  readonly navigation: Pick<Navigation, 'push' | 'rename'>;
  readonly log: Logger;
}

/** The filters of an account's money history: kind and month. */
export class HistoryActivitiesHolder extends StateHolder<HistoryActivitiesEvent, HistoryActivitiesData, Services> {
  protected readonly name = 'HistoryActivitiesStateHolder';
  protected override readonly eventSuffix = 'HistoryActivitiesEvent';

  constructor(services: Services, { kind, month }: Pick<HistoryActivitiesData, 'kind' | 'month'>) {
    super(services, { data: { kind, month, asked: undefined } });
  }

  protected readonly handlers: Handlers<HistoryActivitiesEvent> = {
    Load: ({ list }) => list.revalidate(),

    Refreshed: ({ list }) => list.refresh(),

    ReloadErrorEvent: ({ list }) => list.revalidate(),

    KindChanged: ({ kind }) => this.#show({ kind }),

    MonthGroupPushed: ({ date }) => {
      if (this.state.data?.month) this.#show({ month: undefined });
      else this.changeData({ asked: date });
    },

    AddDateFilter: async ({ date }) => {
      this.changeData({ asked: undefined });
      if (date) await this.add({ type: 'DateFilterChanged', start: date });
    },

    DateFilterChanged: ({ start }) => this.#show({ month: start }),

    ItemPushed: ({ record }) => {
      const { accountId, navigation } = this.services;
      const page = { accountId: accountId(), transactionId: record.id, logPath: 'flowTransactionHistory' } as const;
      void navigation.push(routes.transactionOverview.location(page));
    },
  };

  protected override describe({ type }: HistoryActivitiesEvent): string {
    return type;
  }

  /** Keeps the address up to date, for a reload and for going back. */
  #show(change: Partial<HistoryActivitiesData>): void {
    this.changeData(change);
    const { accountId, navigation } = this.services;
    const { kind, month } = this.state.data ?? {};
    navigation.rename(routes.historyActivities.location({ accountId: accountId(), transactionType: kind, month }));
  }
}
