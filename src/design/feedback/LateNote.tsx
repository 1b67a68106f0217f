import { useIsLate } from '../../core/state/useIsLate';
import { useTexts } from '../../l10n/useTexts';
import { Strip } from './Strip';

/** Above content that is being loaded: after some seconds, says that the app still waits for the broker. */
export function LateNote() {
  const isLate = useIsLate();
  const { t } = useTexts();
  return isLate && <Strip>{t('socket_connecting')}</Strip>;
}
