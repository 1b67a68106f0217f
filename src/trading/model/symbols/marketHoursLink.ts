import { distinctUntilChanged, map, type Observable, type Subscription } from 'rxjs';
import type { AccountsService } from '../../../accounts/model/accountsService';
import { HubLink } from '../../../backend/hub/hubLink';
import type { ConnectHub } from '../../../backend/hub/hubSocket';
import type { Logger } from '../../../core/log/logger';
import { enumOrFirst, partialList, required, requiredTime } from '../../../core/wire/json';
import type { MarketStatus } from './marketStatus';
import { type MarketHours, tradeModes } from './symbol';

interface MarketHoursSources {
  readonly accounts: Pick<AccountsService, 'active'>;
  readonly connector: (serverId: string) => ConnectHub;
  readonly marketStatus: Pick<MarketStatus, 'updateLive' | 'endLive'>;
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

function readHours(value: unknown): MarketHours {
  const json = required(value, 'map', 'hours');
  return {
    name: required(json.name, 'string', 'name'),
    marketOpenFrom: requiredTime(json.marketOpenFrom, 'marketOpenFrom'),
    marketOpenTo: requiredTime(json.marketOpenTo, 'marketOpenTo'),
    tradeMode: enumOrFirst(json.tradeMode, tradeModes, 'tradeMode'),
  };
}

/** Receives changed trading hours from the active account's server. */
export class MarketHoursLink {
  readonly #following: Subscription;
  #link: HubLink | undefined;

  constructor({ accounts, connector, marketStatus, wakeUps, log }: MarketHoursSources) {
    const take = (records: readonly unknown[]): void => {
      try {
        marketStatus.updateLive(partialList(records, readHours, 'hours', ({ name }) => name));
      } catch (error) {
        log.exception('Market hours cannot be read', error, 'MarketHoursLink');
      }
    };
    const serverIds = accounts.active.pipe(
      map((account) => account?.serverId),
      distinctUntilChanged(),
    );
    this.#following = serverIds.subscribe((serverId) => {
      this.#link?.dispose();
      this.#link =
        serverId === undefined
          ? undefined
          : new HubLink({
              connect: connector(serverId),
              events: { OnSymbolMarketStatusChanged: take },
              wakeUps,
              log,
              tag: 'CommonSocketHandler',
            });
      this.#link?.state.subscribe(({ name }) => {
        if (name !== 'connected') marketStatus.endLive();
      });
    });
  }

  dispose(): void {
    this.#following.unsubscribe();
    this.#link?.dispose();
  }
}
