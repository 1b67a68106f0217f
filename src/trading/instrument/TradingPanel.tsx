import { useState } from 'react';
import { useValue } from '../../core/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { type TradeCondition, termsOf } from '../model/orderRules';
import type { TradingSymbol } from '../model/symbol';
import { NewOrderSheet, type OrderServices } from '../orders/NewOrderSheet';
import { MarketStateLine } from '../pieces/MarketStateLine';
import { openingText } from '../pieces/marketStateText';
import { useIsLive } from '../pieces/useIsLive';
import { TradeButtons } from './TradeButtons';
import styles from './TradingPanel.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly services: OrderServices;
}

/** Sell and Buy, or why neither is possible now. */
export function TradingPanel({ symbol, services }: Props) {
  const { t } = useTexts();
  const account = useValue(services.accounts.active);
  const market = useValue(services.marketStatus.of(symbol.name));
  const isLive = useIsLive(services.hub)(symbol.name);
  const [order, setOrder] = useState<{ readonly side: TradeCondition; readonly isOpen: boolean }>({ side: 'buy', isOpen: false });
  const terms = termsOf(symbol);

  const obstacle = !account?.enabled
    ? t('terminal_trading_account_disabled')
    : account.readOnly
      ? t('account_status_message_read_only')
      : market?.isOpen
        ? undefined
        : market && (
            <>
              {t('terminal_trading_session_closed')}
              <MarketStateLine state={market} write={openingText} />
            </>
          );

  return (
    <div className={styles.panel}>
      {obstacle ? (
        <p className={styles.obstacle}>{obstacle}</p>
      ) : (
        <TradeButtons
          symbol={symbol}
          quotes={services.quotes}
          isEnabled={isLive && terms !== undefined && (market?.isOpen ?? false)}
          onPress={(side) => setOrder({ side, isOpen: true })}
        />
      )}
      {account && terms && (
        <NewOrderSheet
          account={account}
          symbol={symbol}
          terms={terms}
          tradeCondition={order.side}
          services={services}
          isOpen={order.isOpen}
          onClose={() => setOrder((last) => ({ ...last, isOpen: false }))}
        />
      )}
    </div>
  );
}
