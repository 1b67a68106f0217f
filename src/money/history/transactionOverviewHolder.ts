import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { TransactionDetails } from '../model/transaction';
import { transactionProgress } from '../model/transactionProgress';
import type { TransactionsService } from '../model/transactionsService';

type TransactionOverviewEvent =
  | {
      readonly type: 'LoadTransactionOverviewEvent';
      /** Only a new response counts, not the cached one. */
      readonly isForced: boolean;
    }
  | { readonly type: 'RenewTransactionOverviewEvent' };

interface Services {
  readonly transactionId: string;
  /** The payment was just made: it exists even if the first request fails, so polling goes on. */
  readonly isFresh: boolean;
  readonly transactions: Pick<TransactionsService, 'keptDetails' | 'details' | 'changes'>;
  readonly isVisible: () => boolean;
  readonly log: Logger;
}

const shortestDelay = 2000;
const longestDelay = 60_000;

/** One transaction: shows the cached state at once, then polls while it is in progress. */
export class TransactionOverviewHolder extends StateHolder<TransactionOverviewEvent, TransactionDetails, Services> {
  protected readonly name = 'TransactionOverviewViewModel';
  #delay = shortestDelay;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(services: Services) {
    super(services, { isLoading: true }, { type: 'LoadTransactionOverviewEvent', isForced: false });
    this.follow(services.transactions.changes, () => ({ type: 'RenewTransactionOverviewEvent' }));
  }

  protected readonly handlers: Handlers<TransactionOverviewEvent> = {
    LoadTransactionOverviewEvent: async ({ isForced }) => {
      const { transactionId, transactions } = this.services;
      const kept = isForced ? undefined : await transactions.keptDetails(transactionId);
      if (kept) this.change({ isLoading: false, data: kept });
      else if (!this.state.data) this.change({ isLoading: true });
      try {
        await this.#load();
      } catch (error) {
        if (!kept) throw error;
        this.log.exception('The transaction cannot be refreshed', error, 'LoadTransactionOverviewEvent');
      } finally {
        this.#follow();
      }
    },

    RenewTransactionOverviewEvent: () => {
      this.#delay = shortestDelay;
      return this.#revalidate();
    },
  };

  protected override describe({ type }: TransactionOverviewEvent): string {
    return type;
  }

  override dispose(): void {
    clearTimeout(this.#timer);
    super.dispose();
  }

  async #load(): Promise<void> {
    const { transactionId, transactions } = this.services;
    this.change({ isLoading: false, data: await transactions.details(transactionId) });
  }

  /** After a failure the data stays. The interval grows as long as nothing changes. */
  async #revalidate(): Promise<void> {
    const steps = this.state.data?.processLog?.length;
    try {
      await this.#load();
    } catch (error) {
      this.log.exception('The next step cannot be asked for', error, this.name);
    }
    const hasMoved = this.state.data?.processLog?.length !== steps;
    this.#delay = hasMoved ? shortestDelay : Math.min(this.#delay * 1.5, longestDelay);
    this.#follow();
  }

  #follow(): void {
    clearTimeout(this.#timer);
    const { data } = this.state;
    const isAwaited = data ? transactionProgress(data.status) === 'processing' : this.services.isFresh;
    if (this.isDisposed || !isAwaited) return;
    this.#timer = setTimeout(() => (this.services.isVisible() ? this.#revalidate() : this.#follow()), this.#delay);
  }
}
