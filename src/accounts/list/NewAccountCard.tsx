import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './NewAccountCard.module.css';

interface Props {
  readonly onAddDemo: () => unknown;
  readonly onAddLive: () => unknown;
}

/** The last card, for opening another account. */
export function NewAccountCard({ onAddDemo, onAddLive }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.card}>
      <button type="button" className={styles.button} onClick={onAddDemo}>
        <Icon name="plus" />
        {t('profile_add_new_demo_account_button')}
      </button>
      <button type="button" className={styles.button} onClick={onAddLive}>
        <Icon name="plus" />
        {t('profile_add_new_live_account_button')}
      </button>
    </div>
  );
}
