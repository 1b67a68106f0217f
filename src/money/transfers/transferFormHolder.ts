import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { routes } from '../../core/routing/routes';
import type { Handlers } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { UserService } from '../../session/model/userService';
import { fromCurrency } from '../model/moneyUnit';
import { MovementFormHolder, type MovementServices } from '../model/movementFormHolder';
import { isAccount, type MoneySource } from '../model/movementLimits';
import type { TransactionRecord } from '../model/transaction';
import type { TransactionsService } from '../model/transactionsService';
import { requestTransfer } from './requestTransfer';

type TransferFormEvent =
  | { readonly type: 'LoadTransferMyAccountEvent' }
  | { readonly type: 'SelectToAccountTransferMyEvent'; readonly account: TradingAccount }
  | { readonly type: 'ValidateTransferMyAccountEvent'; readonly amount: string }
  | { readonly type: 'SubmitTransferMyEvent' };

interface TransferServices extends MovementServices {
  readonly users: Pick<UserService, 'refreshWallet'>;
  readonly transactions: Pick<TransactionsService, 'moved'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  /** A transfer from the e-wallet has no result page. */
  readonly onWalletDone: (amount: Decimal) => void;
}

interface Ends {
  readonly from: MoneySource;
  readonly to: TradingAccount;
}

interface Amount extends Ends {
  /** In the sender's unit. */
  readonly amount: Decimal;
}

/** The record of a transfer, in the history of its account. */
interface Shown {
  readonly account: TradingAccount;
  readonly transactionId: string;
}

/** Whether a record belongs to this transfer: the outgoing one, or the incoming one if the money came from the e-wallet. */
function isTransfer(record: TransactionRecord, { from, to, amount }: Amount): boolean {
  if (isAccount(from)) return record.to === to.number && record.usdAmount?.eq(amount.neg()) === true;
  return !record.from && record.usdAmount?.eq(fromCurrency(amount, to)) === true;
}

/** One transfer from a given account or the e-wallet to another account of the user. */
export class TransferFormHolder extends MovementFormHolder<TransferFormEvent, TradingAccount, TransferServices> {
  protected readonly name = 'TransferMyViewModel';

  constructor(services: TransferServices, ends: Ends) {
    super(services, 'transfer', ends, { type: 'LoadTransferMyAccountEvent' });
  }

  protected readonly handlers: Handlers<TransferFormEvent> = {
    LoadTransferMyAccountEvent: () => this.loadLimits(),

    SelectToAccountTransferMyEvent: ({ account }) => this.choose({ to: account }),

    ValidateTransferMyAccountEvent: ({ amount }) => this.changeAmount(amount),

    SubmitTransferMyEvent: async () => {
      const { client, sender, transactions, analytics } = this.services;
      const { order } = this;
      if (!order) throw new SubmitCancelled();
      const { from, to, account, amount } = order;
      analytics.logEvent('Transfer.Start');
      const result = await sender.send({
        account,
        type: 'transfer',
        send: () => requestTransfer(client, { from, to, amount }),
        isIt: (record) => isTransfer(record, order),
      });
      if (!result) throw new SubmitCancelled();
      transactions.moved(to.number);
      const { outId, inId } = result.answer ?? { outId: result.found.id, inId: undefined };
      // Each record uses the unit of its own account.
      void this.#leave(order, inId === undefined ? { account, transactionId: outId } : { account: to, transactionId: inId });
    },
  };

  async #leave({ from, amount }: Amount, { account, transactionId }: Shown): Promise<void> {
    const { navigation, users, onWalletDone } = this.services;
    const home = routes.tradingAccounts.location();
    if (isAccount(from)) {
      // The user has left the page in the meantime.
      if (this.isDisposed) return;
      const page = { accountId: account.id, transactionId, logPath: 'flowTransfer', enableBackButton: false } as const;
      if (await navigation.push(routes.transactionOverview.location(page))) navigation.reset(home);
      return;
    }
    users.refreshWallet().catch((error: unknown) => this.log.exception('The e-wallet cannot be refreshed', error, this.name));
    onWalletDone(amount);
    if (!this.isDisposed) navigation.reset(home);
  }
}
