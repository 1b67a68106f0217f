import { useState } from 'react';
import { AccountsService } from '../../accounts/model/accountsService';
import { accountObstacle } from '../../accounts/model/accountText';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { useDraft } from '../../design/form/useDraft';
import { useTexts } from '../../l10n/useTexts';
import { type Side, termsOf } from '../model/orderRules';
import { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { NewOrderSheet } from '../orders/NewOrderSheet';
import type { OrderDraft } from '../orders/newOrderHolder';
import { MarketStateLine } from '../pieces/MarketStateLine';
import { openingText } from '../pieces/marketStateText';
import { useIsLive } from '../pieces/useIsLive';
import { TradeButtons } from './TradeButtons';
import styles from './TradingPanel.module.css';

interface Props {
  readonly symbol: TradingSymbol;
}

interface OrderInSheet {
  readonly side: Side;
  readonly isOpen: boolean;
  readonly start: OrderDraft | undefined;
}

/** The trade buttons, or the reason why trading is not possible. */
export function TradingPanel({ symbol }: Props) {
  const { t } = useTexts();
  const account = useValue(useService(AccountsService).active);
  const market = useValue(useService(MarketStatus).of(symbol.name));
  const isLive = useIsLive()(symbol.name);
  const draft = useDraft<OrderDraft>('order');
  // Opens an order that was being set up when the user left the page.
  const [order, setOrder] = useState<OrderInSheet>(() => {
    const start = draft.read();
    return { side: start?.side ?? 'buy', isOpen: start !== undefined, start };
  });
  const terms = termsOf(symbol);

  const obstacle =
    (account && accountObstacle(account, t)) ??
    (!terms
      ? t('terminal_trading_values_missing')
      : market?.isClosingOnly
        ? t('terminal_trading_closing_only')
        : market &&
          !market.isOpen && (
            <>
              {t('terminal_trading_session_closed')}
              <MarketStateLine state={market} write={openingText} />
            </>
          ));

  return (
    <div className={styles.panel}>
      {obstacle ? (
        <p className={styles.obstacle}>{obstacle}</p>
      ) : (
        <TradeButtons
          symbol={symbol}
          isEnabled={isLive && (market?.isOpen ?? false)}
          onPress={(side) => setOrder({ side, isOpen: true, start: undefined })}
        />
      )}
      {account && terms && (
        <NewOrderSheet
          account={account}
          symbol={symbol}
          terms={terms}
          side={order.side}
          start={order.start}
          onDraft={(typed) => (typed ? draft.write(typed) : draft.clear())}
          isOpen={order.isOpen}
          onClose={() => {
            draft.clear();
            setOrder((last) => ({ ...last, isOpen: false }));
          }}
        />
      )}
    </div>
  );
}
