import { useTexts } from '../../l10n/useTexts';
import { Icon } from '../icons/Icon';
import styles from './ConnectionErrorCard.module.css';

/** Covers content that cannot be refreshed without a connection. */
export function ConnectionErrorCard() {
  const { t } = useTexts();
  return (
    <div className={styles.card} role="status">
      <div className={styles.texts}>
        <strong>{t('internet_connection_error')}</strong>
        <p>{t('check_connection_and_try_again')}</p>
      </div>
      <Icon name="offline" size={32} />
    </div>
  );
}
