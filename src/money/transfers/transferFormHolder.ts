import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { routes } from '../../core/routing/routes';
import type { Handlers } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { UserService } from '../../session/model/userService';
import { PaymentFormHolder, type PaymentServices } from '../model/paymentFormHolder';
import { isAccount, type MoneySource } from '../model/paymentLimits';
import { requestTransfer } from './requestTransfer';

type TransferFormEvent =
  | { readonly type: 'LoadTransferMyAccountEvent' }
  | { readonly type: 'SelectToAccountTransferMyEvent'; readonly account: TradingAccount }
  | { readonly type: 'ValidateTransferMyAccountEvent'; readonly amount: string }
  | { readonly type: 'SubmitTransferMyEvent' };

interface TransferServices extends PaymentServices {
  readonly users: Pick<UserService, 'refreshWallet'>;
  /** The name of a transfer in messages. */
  readonly nameOf: (to: TradingAccount, amount: Decimal) => string;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  /** A transfer from the e-wallet has no result page. */
  readonly onWalletDone: (amount: Decimal) => void;
}

interface Ends {
  readonly from: MoneySource;
  readonly to: TradingAccount;
}

/** One transfer from a given account or the e-wallet to another account of the user. */
export class TransferFormHolder extends PaymentFormHolder<TransferFormEvent, TradingAccount, TransferServices> {
  protected readonly name = 'TransferMyViewModel';

  constructor(services: TransferServices, ends: Ends) {
    super(services, 'transfer', ends, { type: 'LoadTransferMyAccountEvent' });
  }

  protected readonly handlers: Handlers<TransferFormEvent> = {
    LoadTransferMyAccountEvent: () => this.loadLimits(),

    SelectToAccountTransferMyEvent: ({ account }) => this.choose({ to: account }),

    ValidateTransferMyAccountEvent: ({ amount }) => this.changeAmount(amount),

    SubmitTransferMyEvent: async () => {
      const { sender, analytics, nameOf } = this.services;
      const { order, signal } = this;
      if (!order) throw new SubmitCancelled();
      const { from, to, amount } = order;
      analytics.logEvent('Transfer.Start');
      const { outId, inId } = await requestTransfer(sender, { name: nameOf(to, amount), from, to, amount }, signal);
      if (!isAccount(from)) this.#leaveWallet(amount);
      // Each record uses the unit of its own account.
      else
        void this.#leaveTo(inId === undefined ? { accountId: from.id, transactionId: outId } : { accountId: to.id, transactionId: inId });
    },
  };

  async #leaveTo(record: { readonly accountId: string; readonly transactionId: string }): Promise<void> {
    const { navigation } = this.services;
    // The user has left the page in the meantime.
    if (this.isDisposed) return;
    const location = routes.transactionOverview.location({ ...record, logPath: 'flowTransfer', enableBackButton: false });
    if (await navigation.push(location)) navigation.reset(routes.tradingAccounts.location());
  }

  #leaveWallet(amount: Decimal): void {
    const { navigation, users, onWalletDone } = this.services;
    users.refreshWallet().catch((error: unknown) => this.log.exception('The e-wallet cannot be refreshed', error, this.name));
    if (this.isDisposed) return;
    onWalletDone(amount);
    navigation.reset(routes.tradingAccounts.location());
  }
}
