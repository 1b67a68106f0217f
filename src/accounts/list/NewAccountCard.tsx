import { routes } from '../../core/routing/routes';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './NewAccountCard.module.css';

interface Props {
  /** A real account needs a signed application, so without one the button opens that first. */
  readonly isSigned: boolean;
  readonly onOpen: (location: string) => void;
}

/** The last card, for opening another account. */
export function NewAccountCard({ isSigned, onOpen }: Props) {
  const { t } = useTexts();
  const live = isSigned ? routes.newAccount.location({ serverType: 'live' }) : routes.realAccount.location({ inReg: true });
  return (
    <div className={styles.card}>
      <button type="button" className={styles.button} onClick={() => onOpen(routes.newAccount.location({ serverType: 'demo' }))}>
        <Icon name="plus" />
        {t('profile_add_new_demo_account_button')}
      </button>
      <button type="button" className={styles.button} onClick={() => onOpen(live)}>
        <Icon name="plus" />
        {t('profile_add_new_live_account_button')}
      </button>
    </div>
  );
}
