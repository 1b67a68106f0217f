import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Strip } from '../../design/feedback/Strip';
import { useTexts } from '../../l10n/useTexts';
import { TradingHubKey } from '../model/tradingHub';

interface Props {
  /** The page shows a trade whose newer records cannot be read: its profit and prices stand still. */
  readonly isOutdated?: boolean;
}

/** Shown while prices are stale, with the reason. */
export function ConnectionBanner({ isOutdated = false }: Props) {
  const { t, message } = useTexts();
  const hub = useService(TradingHubKey);
  const connection = useValue(hub.connection);
  const { quotes, candles } = useValue(hub.withheld);
  const disconnected = (
    <Strip tone="error" isFloating>
      {t('socket_disconnected')}
    </Strip>
  );
  switch (connection.state) {
    case 'connected':
      return isOutdated || quotes.size + candles.size > 0 ? disconnected : null;
    case 'disconnected':
      return disconnected;
    case 'failed':
      return connection.message ? <Strip tone="error">{message(connection.message)}</Strip> : disconnected;
    case 'checking':
      return <Strip isFloating>{t('socket_connecting')}</Strip>;
    default:
      return <Strip isFloating>{t(`socket_${connection.state}`)}</Strip>;
  }
}
