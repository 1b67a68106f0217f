import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { routes } from '../../core/routing/routes';
import type { Handlers } from '../../core/state/stateHolder';
import { PaymentFormHolder, type PaymentServices } from '../model/paymentFormHolder';
import { isAccount } from '../model/paymentLimits';
import type { WithdrawalDestination } from './withdrawalDestination';
import { withdrawalRequest } from './withdrawalRequest';

type WithdrawalFormEvent =
  | { readonly type: 'LoadWithdrawAccountEvent' }
  | { readonly type: 'SelectWithdrawAccountEvent'; readonly account: TradingAccount }
  | { readonly type: 'ValidateWithdrawAccountEvent'; readonly amount: string }
  | { readonly type: 'SubmitWithdrawMethodEvent' };

interface WithdrawalServices extends PaymentServices {
  /** The name of a withdrawal in messages. */
  readonly nameOf: (from: TradingAccount, amount: Decimal) => string;
}

interface Ends {
  readonly from: TradingAccount;
  readonly to: WithdrawalDestination;
}

/** One withdrawal to a given destination. The account can be changed. */
export class WithdrawalFormHolder extends PaymentFormHolder<WithdrawalFormEvent, WithdrawalDestination, WithdrawalServices> {
  protected readonly name = 'WithdrawMethodViewModel';

  constructor(services: WithdrawalServices, ends: Ends) {
    super(services, 'withdraw', ends, { type: 'LoadWithdrawAccountEvent' });
  }

  protected readonly handlers: Handlers<WithdrawalFormEvent> = {
    LoadWithdrawAccountEvent: () => this.loadLimits(),

    SelectWithdrawAccountEvent: ({ account }) => this.choose({ from: account }),

    ValidateWithdrawAccountEvent: ({ amount }) => this.changeAmount(amount),

    SubmitWithdrawMethodEvent: async () => {
      const { nameOf } = this.services;
      const { order } = this;
      if (!order || !isAccount(order.from)) throw new SubmitCancelled();
      const { from, to, amount } = order;
      const request = withdrawalRequest({ name: nameOf(from, amount), from, destinationKey: to.key, amount });
      const transactionId = await this.pay(request);
      const receipt = routes.transactionOverview.location({
        accountId: from.id,
        transactionId,
        logPath: 'flowWithdraw',
        enableBackButton: false,
        pathToPopUntilOnConfirm: ':accountId/withdraws',
      });
      this.openReceipt(receipt, request.payment);
    },
  };
}
