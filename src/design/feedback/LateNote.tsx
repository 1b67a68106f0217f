import { useIsLate } from '../../core/state/useIsLate';
import { useTexts } from '../../l10n/useTexts';
import styles from './LateNote.module.css';

/** Above content that is being loaded: after some seconds, says that the app still waits for the broker. */
export function LateNote() {
  const isLate = useIsLate();
  const { t } = useTexts();
  return (
    isLate && (
      <p className={styles.note} role="status">
        {t('socket_connecting')}
      </p>
    )
  );
}
