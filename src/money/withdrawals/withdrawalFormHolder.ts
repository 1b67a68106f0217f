import type { TradingAccount } from '../../accounts/model/account';
import { SubmitCancelled } from '../../core/failures';
import { routes } from '../../core/routing/routes';
import type { Handlers } from '../../core/state/stateHolder';
import { MovementFormHolder, type MovementServices } from '../model/movementFormHolder';
import { requestWithdrawal } from './requestWithdrawal';
import type { WithdrawalDestination } from './withdrawalDestination';

type WithdrawalFormEvent =
  | { readonly type: 'LoadWithdrawAccountEvent' }
  | { readonly type: 'SelectWithdrawAccountEvent'; readonly account: TradingAccount }
  | { readonly type: 'ValidateWithdrawAccountEvent'; readonly amount: string }
  | { readonly type: 'SubmitWithdrawMethodEvent' };

interface Ends {
  readonly from: TradingAccount;
  readonly to: WithdrawalDestination;
}

/** One withdrawal to a given destination. The account can be changed. */
export class WithdrawalFormHolder extends MovementFormHolder<WithdrawalFormEvent, WithdrawalDestination, MovementServices> {
  protected readonly name = 'WithdrawMethodViewModel';

  constructor(services: MovementServices, ends: Ends) {
    super(services, 'withdraw', ends, { type: 'LoadWithdrawAccountEvent' });
  }

  protected readonly handlers: Handlers<WithdrawalFormEvent> = {
    LoadWithdrawAccountEvent: () => this.loadLimits(),

    SelectWithdrawAccountEvent: ({ account }) => this.choose({ from: account }),

    ValidateWithdrawAccountEvent: ({ amount }) => this.changeAmount(amount),

    SubmitWithdrawMethodEvent: async () => {
      const { client, sender, navigation } = this.services;
      const { order } = this;
      if (!order) throw new SubmitCancelled();
      const { account, to, amount } = order;
      const result = await sender.send({
        account,
        type: 'withdraw',
        send: () => requestWithdrawal(client, { from: account, destinationKey: to.key, amount }),
        isIt: ({ usdAmount }) => usdAmount?.abs().eq(amount) ?? false,
      });
      if (!result) throw new SubmitCancelled();
      // The user has left the page in the meantime.
      if (this.isDisposed) return;
      const transactionId = result.answer ?? result.found.id;
      navigation.replace(
        routes.transactionOverview.location({ accountId: account.id, transactionId, logPath: 'flowWithdraw', enableBackButton: false }),
      );
    },
  };
}
