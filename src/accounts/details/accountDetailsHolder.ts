import { every, firstValueFrom, type Observable, takeUntil, timer } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { readWebAddress } from '../../core/wire/readWebAddress';
import { busy } from '../../design/page/busy';
import type { TradingAccount } from '../model/account';

type AccountDetailsEvent = { readonly type: 'LaunchTradingAppEvent' } | { readonly type: 'ChangeTradingPasswordEvent' };

interface TradingAccountDetails {
  readonly account: TradingAccount;
  readonly isLaunching: boolean;
}

interface Services {
  readonly account: TradingAccount;
  readonly client: Pick<HttpClient, 'send'>;
  readonly openPage: (address: string) => void;
  readonly openApp: (address: string) => void;
  readonly openStore: () => void;
  /** False while another app covers this one. */
  readonly isVisible$: Observable<boolean>;
  readonly log: Logger;
}

/** Milliseconds that the other app gets to open, before its store page opens instead. */
const launchTime = 1500;

export class AccountDetailsHolder extends StateHolder<AccountDetailsEvent, TradingAccountDetails, Services> {
  protected readonly name = 'TradingAccountDetailsBloc';

  constructor(services: Services) {
    super(services, { data: { account: services.account, isLaunching: false } });
  }

  protected readonly handlers: Handlers<AccountDetailsEvent> = {
    LaunchTradingAppEvent: async () => {
      const { data } = this.state;
      if (!data || data.isLaunching) return;
      const { openApp, openStore, isVisible$ } = this.services;
      const { number, serverName } = data.account;
      this.changeData({ isLaunching: true });
      openApp(`metatrader4://account?login=${encodeURIComponent(number)}&server=${encodeURIComponent(serverName.defaultValue)}`);
      // Phones stop the timer while the other app is open, so the user may be back when it ends.
      const isMissing = await firstValueFrom(isVisible$.pipe(takeUntil(timer(launchTime)), every(Boolean)));
      this.changeData({ isLaunching: false });
      if (!this.isDisposed && isMissing) openStore();
    },

    ChangeTradingPasswordEvent: () =>
      busy.during(async () => {
        const account = this.state.data?.account;
        if (!account) return;
        const base = await this.services.client.send({ area: 'navigation', path: 'targets/link', bearer: 'device' }, readWebAddress);
        const page = `${base}reset-mt4-password/${account.isDemo ? 'demo' : 'live'}/${encodeURIComponent(account.number)}`;
        if (!this.isDisposed) this.services.openPage(page);
      }),
  };
}
