import type { TradingAccount } from '../../accounts/model/account';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import type { TextsInUse } from '../../l10n/texts';
import type { TradingSymbol } from '../model/symbols/symbol';
import type { TradeRecord } from '../model/tradingHub';
import { placedText } from './orderTexts';

interface Services {
  readonly t: TextsInUse['t'];
  readonly navigation: Pick<Navigation, 'push'>;
}

/** Tapping the message opens the order. */
export function tellPlaced(
  { t, navigation }: Services,
  order: TradeRecord,
  symbol: TradingSymbol | undefined,
  account: TradingAccount,
  isOutcome = false,
): void {
  toasts.show({
    text: placedText(order, symbol, account, t),
    tone: 'success',
    isOutcome,
    onPress: () => navigation.push(routes.orderEdit.location({ accountId: account.id, orderId: order.id })),
  });
}
