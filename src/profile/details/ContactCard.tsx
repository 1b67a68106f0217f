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

/** The user's contacts, masked. */
export function ContactCard({ user, country }: Props) {
  const { t } = useTexts();
  const { fullName, maskedPhone, maskedEmail, registrationDate } = user;
  return (
    <Card>
      <Facts
        rows={[
          [t('profile_detail_username'), fullName],
          [
            t('login_phone_number_field'),
            maskedPhone && (
              <span className={styles.phone}>
                {country && <Flag country={country} size={16} />}
                <bdi>{maskedPhone}</bdi>
              </span>
            ),
          ],
          [t('login_email_address_field'), maskedEmail],
          [t('profile_details_registered_on'), registrationDate && formatDate(registrationDate, 'longDate')],
        ]}
      />
    </Card>
  );
}
