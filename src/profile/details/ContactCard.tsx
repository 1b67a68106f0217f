import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { Flag } from '../../design/icons/Flag';
import { formatDate } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';
import styles from './ContactCard.module.css';

interface Props {
  readonly user: User;
  /** Country of the phone, two letters. */
  readonly country: string | undefined;
}

/** The user's contacts, masked. */
export function ContactCard({ user, country }: Props) {
  const { t } = useTexts();
  const { fullName, maskedPhone, maskedEmail, registrationDate } = user;
  return (
    <Card hasNoPadding>
      <ListRow title={t('profile_detail_username')} end={<span className={styles.value}>{fullName}</span>} />
      <ListRow
        title={t('login_phone_number_field')}
        end={
          <span className={styles.phone}>
            {country && <Flag country={country} size={16} />}
            <bdi className={styles.value}>{maskedPhone}</bdi>
          </span>
        }
      />
      <ListRow title={t('login_email_address_field')} end={<bdi className={styles.value}>{maskedEmail}</bdi>} />
      <ListRow
        title={t('profile_details_registered_on')}
        end={<span className={styles.value}>{registrationDate && formatDate(registrationDate, 'longDate')}</span>}
      />
    </Card>
  );
}
