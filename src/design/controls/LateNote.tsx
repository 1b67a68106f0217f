import { useEffect, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import styles from './LateNote.module.css';

/** Milliseconds after which the user is told what the app waits for. */
const lateAfter = 8_000;

/** Beside something that is being loaded: after some seconds, says that the app still waits for the broker. */
export function LateNote() {
  const [isLate, setLate] = useState(false);
  const { t } = useTexts();
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), lateAfter);
    return () => clearTimeout(timer);
  }, []);
  return (
    isLate && (
      <p className={styles.note} role="status">
        {t('socket_connecting')}
      </p>
    )
  );
}
