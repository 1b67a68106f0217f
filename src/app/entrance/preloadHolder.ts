import type { Observable } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { PendingLink } from '../navigation/pendingLink';

type PreloadEvent = { readonly type: 'PreloadStarted' } | { readonly type: 'NetworkReturnedEvent' };

interface Services {
  /** Loads what the signed-in area needs; gives the active account. */
  readonly prepare: () => Promise<TradingAccount | undefined>;
  /** For a new client; missing when no campaign names one. */
  readonly findCampaignPage: () => Promise<string | undefined>;
  readonly pendingLink: Pick<PendingLink, 'take'>;
  readonly navigation: Pick<Navigation, 'reset'>;
  /** The broker can be reached again. */
  readonly returns: Observable<unknown>;
  readonly log: Logger;
}

/** Prepares the signed-in area and leads on: to the page that was asked for, else to the markets. */
export class PreloadHolder extends StateHolder<PreloadEvent, never, Services> {
  protected readonly name = 'PreloadHolder';
  #isPreparing = false;

  constructor(services: Services) {
    super(services, { isLoading: true });
    this.follow(services.returns, () => ({ type: 'NetworkReturnedEvent' }));
  }

  protected readonly handlers: Handlers<PreloadEvent> = {
    PreloadStarted: async () => {
      const { prepare, findCampaignPage, pendingLink, navigation } = this.services;
      if (this.#isPreparing) return;
      this.#isPreparing = true;
      this.change({ isLoading: true });
      const account = await prepare().finally(() => {
        this.#isPreparing = false;
      });
      const campaignPage = await findCampaignPage().catch((error: unknown) => {
        this.log.exception('The campaign is unknown', error, this.name);
        return undefined;
      });
      if (this.isDisposed) return;
      const home = account ? routes.markets.location({ accountId: account.id }) : routes.tradingAccounts.location();
      navigation.reset(pendingLink.take() ?? campaignPage ?? home);
    },

    NetworkReturnedEvent: () => (this.state.status === 'error' ? this.add({ type: 'PreloadStarted' }) : undefined),
  };
}
