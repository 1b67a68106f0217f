import type { AccountsService } from '../../accounts/model/accountsService';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import type { TextsInUse } from '../../l10n/texts';
import type { OrderReport } from '../model/orderActions';
import type { SymbolsService } from '../model/symbols/symbolsService';
import { OrderUnconfirmedFailure, outcomeUnknown } from '../model/tradingFailures';
import { doneText, placedText } from './orderTexts';

interface Services {
  readonly texts: TextsInUse;
  readonly navigation: Pick<Navigation, 'push'>;
  readonly accounts: Pick<AccountsService, 'find'>;
  readonly symbols: Pick<SymbolsService, 'find'>;
}

/** Tells what has become of a request for an order. Tapping the message about a new one opens it. */
export function showOrderOutcome(
  { texts, navigation, accounts, symbols }: Services,
  { accountId, request, outcome, isEarlier }: OrderReport,
): void {
  const { t, message } = texts;
  // Later, because the sender closes its sheet now: the message would appear there first, and then again on the page.
  const show = (toast: Parameters<typeof toasts.show>[0]) => setTimeout(() => toasts.show(toast));
  const succeed = (text: string, onPress?: () => unknown) => show({ text, tone: 'success', isOutcome: isEarlier, onPress });
  if (outcome === 'sought') toasts.show({ text: message(outcomeUnknown) });
  else if (outcome === 'missed') toasts.fail(new OrderUnconfirmedFailure());
  else if (request.type !== 'place') {
    if (outcome.isDone || request.type === 'remove') succeed(doneText(request, outcome, t));
  } else {
    const { order } = outcome;
    const account = accounts.find(accountId);
    const open = () => navigation.push(routes.orderEdit.location({ accountId, orderId: outcome.orderId }));
    if (order && account) succeed(placedText(order, symbols.find(order.symbol), account, t), open);
    // Accepted by the broker, but not listed yet.
    else show({ text: t('order_not_found_exception') });
  }
}
