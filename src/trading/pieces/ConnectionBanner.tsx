import { useValue } from '../../core/useHolder';
import { Strip } from '../../design/feedback/Strip';
import { useTexts } from '../../l10n/useTexts';
import type { TradingHub } from '../model/tradingHub';

/** Says that prices stand still, and why; nothing while they move. */
export function ConnectionBanner({ hub }: { readonly hub: Pick<TradingHub, 'connection'> }) {
  const { t, message } = useTexts();
  const connection = useValue(hub.connection);
  switch (connection.state) {
    case 'connected':
      return null;
    case 'failed':
      return <Strip tone="error">{connection.message ? message(connection.message) : t('socket_disconnected')}</Strip>;
    case 'disconnected':
      return <Strip tone="error">{t('socket_disconnected')}</Strip>;
    default:
      return <Strip isPassing>{t(`socket_${connection.state}`)}</Strip>;
  }
}
