import { Card } from '../../design/cards/Card';
import { Facts } from '../../design/cards/Facts';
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

const unknown = '–';

/** The user's contacts, masked. */
export function ContactCard({ user, country }: Props) {
  const { t } = useTexts();
  const { fullName, maskedPhone, maskedEmail, registrationDate } = user;
  const phone = maskedPhone && (
    <span className={styles.phone}>
      {country && <Flag country={country} size={16} />}
      <bdi>{maskedPhone}</bdi>
    </span>
  );
  return (
    <Card>
      <Facts
        rows={[
          [t('profile_detail_username'), fullName || unknown],
          [t('login_phone_number_field'), phone || unknown],
          [t('login_email_address_field'), maskedEmail || unknown],
          [t('profile_details_registered_on'), registrationDate ? formatDate(registrationDate, 'longDate') : unknown],
        ]}
      />
    </Card>
  );
}
