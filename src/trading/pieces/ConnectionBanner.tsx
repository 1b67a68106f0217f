import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Strip } from '../../design/feedback/Strip';
import { useTexts } from '../../l10n/useTexts';
import { TradingHubKey } from '../model/tradingHub';

/** Shown while prices are stale, with the reason. */
export function ConnectionBanner() {
  const { t, message } = useTexts();
  const hub = useService(TradingHubKey);
  const connection = useValue(hub.connection);
  const { quotes, candles } = useValue(hub.withheld);
  switch (connection.state) {
    case 'connected':
      return quotes.size + candles.size > 0 ? <Strip tone="error">{t('socket_disconnected')}</Strip> : null;
    case 'failed':
      return <Strip tone="error">{connection.message ? message(connection.message) : t('socket_disconnected')}</Strip>;
    case 'disconnected':
      return <Strip tone="error">{t('socket_disconnected')}</Strip>;
    case 'checking':
      return <Strip isPassing>{t('socket_connecting')}</Strip>;
    default:
      return <Strip isPassing>{t(`socket_${connection.state}`)}</Strip>;
  }
}
