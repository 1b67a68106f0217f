import { useValue } from '../../app/core/useHolder';
import { useTexts } from '../../l10n/useTexts';
import styles from './ClosedSession.module.css';
import { MarketStateLine } from './MarketStateLine';
import type { MarketStatus } from './marketStatus';

/** In the terminal, while the instrument's market is closed: that it is, and until when. */
export function ClosedSession({ symbolName, marketStatus }: { readonly symbolName: string; readonly marketStatus: MarketStatus }) {
  const { t } = useTexts();
  const market = useValue(marketStatus.of(symbolName));
  if (!market || market.isOpen) return null;
  return (
    <div className={styles.session}>
      <strong>{t('terminal_trading_session_closed')}</strong>
      {market.nextChange && <MarketStateLine state={market} />}
    </div>
  );
}
