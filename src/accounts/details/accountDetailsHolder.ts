import type { HttpClient } from '../../backend/http/client';
import { AppException } from '../../core/failures';
import { optional, required } from '../../core/json';
import type { Logger } from '../../core/logger';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { TradingAccount } from '../model/account';
import type { AccountsService } from '../model/accountsService';

type AccountDetailsEvent =
  | { readonly type: 'ActiveAccountChangedEvent'; readonly account: TradingAccount | undefined }
  | { readonly type: 'LaunchTradingAppEvent' }
  | { readonly type: 'ChangeTradingPasswordEvent' };

interface TradingAccountDetails {
  readonly login: string;
  readonly server: string;
  readonly serverKind: 'demo' | 'live';
}

interface Sources {
  readonly accounts: Pick<AccountsService, 'active'>;
  readonly client: Pick<HttpClient, 'send'>;
  readonly openPage: (address: string) => void;
  readonly openApp: (address: string) => void;
  readonly openStore: () => void;
  /** Another app lies over this one. */
  readonly isHidden: () => boolean;
  readonly log: Logger;
}

/** The other app has so long to come up before its store page opens. */
const launchTime = 1500;

export class AccountDetailsHolder extends StateHolder<AccountDetailsEvent, TradingAccountDetails, Sources> {
  protected readonly name = 'AccountDetailsHolder';

  constructor(sources: Sources) {
    super(sources);
    this.follow(sources.accounts.active, (account) => ({ type: 'ActiveAccountChangedEvent', account }));
  }

  protected readonly handlers: Handlers<AccountDetailsEvent> = {
    ActiveAccountChangedEvent: ({ account }) => {
      if (!account || account.number === this.state.data?.login) return;
      const { number: login, serverName, isDemo } = account;
      this.change({ data: { login, server: serverName.defaultValue, serverKind: isDemo ? 'demo' : 'live' } });
    },

    LaunchTradingAppEvent: async () => {
      const { data } = this.state;
      if (!data) return;
      const { openApp, openStore, isHidden } = this.services;
      openApp(`metatrader4://account?login=${encodeURIComponent(data.login)}&server=${encodeURIComponent(data.server)}`);
      await new Promise((resolve) => setTimeout(resolve, launchTime));
      if (!this.isDisposed && !isHidden()) openStore();
    },

    ChangeTradingPasswordEvent: async () => {
      const { data } = this.state;
      if (!data) return;
      const base = await this.services.client.send({ area: 'navigation', path: 'targets/link', bearer: 'device' }, (json) =>
        optional(required(json, 'map', 'link').url, 'string', 'url'),
      );
      if (!base) throw new AppException();
      this.services.openPage(`${base}reset-mt4-password/${data.serverKind}/${encodeURIComponent(data.login)}`);
    },
  };
}
