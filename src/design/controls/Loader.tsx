import { useTexts } from '../../l10n/useTexts';
import styles from './Loader.module.css';

/** For waits of unknown length. */
export function Loader() {
  const { t } = useTexts();
  return (
    <span className={styles.loader} role="status" aria-label={t('label_loading')}>
      <i />
      <i />
      <i />
      <i />
    </span>
  );
}
