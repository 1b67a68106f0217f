import type { Decimal } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { toasts } from '../../design/feedback/toasts';
import type { User } from '../../session/model/user';
import type { UserService } from '../../session/model/userService';
import type { AccountType, TradingAccount } from '../model/account';
import type { AccountsService } from '../model/accountsService';
import type { AccountServerType } from '../model/accountTypeOptions';
import { type NewAccountModel, newAccountModel } from '../model/newAccountModel';
import type { TradingAccountCreationService } from '../model/tradingAccountCreationService';

type NewAccountEvent =
  | { readonly type: 'LoadNewAccountEvent' }
  | { readonly type: 'BalanceSelectedAccountEvent'; readonly accountType: AccountType; readonly balance: Decimal }
  | { readonly type: 'LeverageSelectedAccountEvent'; readonly accountType: AccountType; readonly leverage: number }
  | { readonly type: 'CreatePushedAccountEvent'; readonly accountType: AccountType };

interface NewAccountViewModel {
  readonly models: readonly NewAccountModel[];
  readonly unavailableTradingAccountReason: L10NMessage;
  /** Account type that is being opened. */
  readonly opening: AccountType | undefined;
}

interface Services {
  readonly serverType: AccountServerType;
  readonly creation: Pick<TradingAccountCreationService, 'loadAccountTypeOptions' | 'createTradingAccount'>;
  readonly accounts: Pick<AccountsService, 'accounts' | 'add' | 'select' | 'refresh'>;
  readonly users: Pick<UserService, 'user' | 'refresh'>;
  readonly onCreated: (account: TradingAccount) => void;
  /** The answer arrived after the user had left the page: nothing else may change for them. */
  readonly onCreatedLate: (account: TradingAccount) => void;
  readonly log: Logger;
}

export class NewAccountHolder extends StateHolder<NewAccountEvent, NewAccountViewModel, Services> {
  protected readonly name = 'NewAccountBloc';
  /** Cancels an account that was not requested yet when the user leaves. */
  readonly #presence = new AbortController();

  constructor(services: Services) {
    super(services, { isLoading: true }, { type: 'LoadNewAccountEvent' });
  }

  override dispose(): void {
    this.#presence.abort();
    super.dispose();
  }

  protected readonly handlers: Handlers<NewAccountEvent> = {
    LoadNewAccountEvent: async () => {
      const { creation, serverType } = this.services;
      this.change({ isLoading: true });
      const { items, unavailableTradingAccountReason } = await creation.loadAccountTypeOptions(serverType, await this.#user());
      this.change({ isLoading: false, data: { models: items.map(newAccountModel), unavailableTradingAccountReason, opening: undefined } });
    },

    BalanceSelectedAccountEvent: ({ accountType, balance }) => this.#choose(accountType, { balance }),

    LeverageSelectedAccountEvent: ({ accountType, leverage }) => this.#choose(accountType, { leverage }),

    CreatePushedAccountEvent: async ({ accountType }) => {
      const { creation, serverType, accounts, onCreated, onCreatedLate } = this.services;
      const model = this.state.data?.models.find(({ tradingAccountTypeData: { type } }) => type === accountType);
      if (!model || this.state.data?.opening) return;
      this.changeData({ opening: accountType });
      try {
        const known = accounts.accounts.value;
        const account = await creation.createTradingAccount(serverType, model, await this.#user(), known, this.#presence.signal);
        accounts.add(account);
        void this.#revalidate();
        // `opening` stays set: the next page may load slowly, and a second tap would open a second account.
        if (this.isDisposed) onCreatedLate(account);
        else {
          accounts.select(account.id);
          onCreated(account);
        }
      } catch (error) {
        if (this.isDisposed) toasts.fail(error);
        this.changeData({ opening: undefined });
        throw error;
      }
    },
  };

  async #user(): Promise<User> {
    const { users } = this.services;
    return users.user.value ?? (await users.refresh());
  }

  /** The choices cannot change while the account is being opened. */
  #choose(accountType: AccountType, choice: Partial<Pick<NewAccountModel, 'balance' | 'leverage'>>): void {
    const { data } = this.state;
    if (!data || data.opening) return;
    this.changeData({
      models: data.models.map((model) => (model.tradingAccountTypeData.type === accountType ? { ...model, ...choice } : model)),
    });
  }

  /** Not awaited: the account exists, and the rest can follow. */
  async #revalidate(): Promise<void> {
    const { users, accounts } = this.services;
    for (const result of await Promise.allSettled([users.refresh(), accounts.refresh()])) {
      if (result.status === 'rejected') this.log.exception('User and accounts cannot be refreshed', result.reason, this.name);
    }
  }
}
