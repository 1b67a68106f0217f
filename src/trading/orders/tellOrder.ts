import type { AccountsService } from '../../accounts/model/accountsService';
import type { Navigation } from '../../core/routing/navigation';
import { toasts } from '../../design/feedback/toasts';
import type { TextsInUse } from '../../l10n/texts';
import type { EndedOrderRequest } from '../model/orderActions';
import type { SymbolsService } from '../model/symbols/symbolsService';
import { OrderUnconfirmedFailure } from '../model/tradingFailures';
import { tellPlaced } from './tellPlaced';

interface Services {
  readonly texts: TextsInUse;
  readonly navigation: Pick<Navigation, 'push'>;
  readonly accounts: Pick<AccountsService, 'find'>;
  readonly symbols: Pick<SymbolsService, 'find'>;
}

const doneTexts = {
  place: 'transaction_full_success_placed_message',
  close: 'trade_close_successfully',
  remove: 'order_canceled_successfully',
  modify: 'order_modified',
} as const;

/** Tells the outcome of a request to users who are no longer on the sheet that sent it. */
export function tellOrder(
  { texts: { t }, navigation, accounts, symbols }: Services,
  { accountId, request, outcome }: EndedOrderRequest,
): void {
  const account = accounts.find(accountId);
  if (!outcome) toasts.fail(new OrderUnconfirmedFailure());
  else if (request.type === 'place' && outcome.order && account) {
    tellPlaced({ t, navigation }, outcome.order, symbols.find(request.symbol), account, true);
  } else if (outcome.isDone) toasts.show({ text: t(doneTexts[request.type]), tone: 'success', isOutcome: true });
  // A pending order that was filled and closed before its deletion.
  else if (request.type === 'remove') toasts.show({ text: t(doneTexts.close), isOutcome: true });
}
