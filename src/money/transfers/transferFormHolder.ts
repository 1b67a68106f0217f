import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { routes } from '../../core/routing/routes';
import type { Handlers } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import { PaymentFormHolder, type PaymentServices } from '../model/paymentFormHolder';
import { isAccount, type MoneySource } from '../model/paymentLimits';
import { transferRequest } from './transferRequest';

type TransferFormEvent =
  | { readonly type: 'LoadTransferMyAccountEvent' }
  | { readonly type: 'SelectToAccountTransferMyEvent'; readonly account: TradingAccount }
  | { readonly type: 'ValidateTransferMyAccountEvent'; readonly amount: string }
  | { readonly type: 'SubmitTransferMyEvent' };

interface TransferServices extends PaymentServices {
  /** The name of a transfer in messages. */
  readonly nameOf: (to: TradingAccount, amount: Decimal) => string;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  /** A transfer from the e-wallet has no result page. */
  readonly onWalletDone: (to: TradingAccount, amount: Decimal) => void;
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
      const { analytics, nameOf, navigation, onWalletDone } = this.services;
      const { order } = this;
      if (!order) throw new SubmitCancelled();
      const { from, to, amount } = order;
      analytics.logEvent('Transfer.Start');
      const request = transferRequest({ name: nameOf(to, amount), from, to, amount });
      const { outId, inId } = await this.pay(request);
      if (isAccount(from)) {
        // Each record uses the unit of its own account.
        const record = inId === undefined ? { accountId: from.id, transactionId: outId } : { accountId: to.id, transactionId: inId };
        this.openReceipt(
          routes.transactionOverview.location({ ...record, logPath: 'flowTransfer', enableBackButton: false }),
          request.payment,
        );
      } else {
        onWalletDone(to, amount);
        navigation.reset(routes.tradingAccounts.location());
      }
    },
  };
}
