import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useHolder } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { NameFields } from './NameFields';
import styles from './NamePage.module.css';
import { NameHolder } from './nameHolder';
import { RegistrationForm } from './RegistrationForm';
import { useNameForm } from './useNameForm';
import { useRegistration } from './useRegistration';

export function NamePage() {
  const registration = useRegistration();
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const holder = useHolder(() => new NameHolder({ registration, navigation, log }));
  const form = useNameForm(() => holder.send({ type: 'SubmitNameEvent' }));
  const { firstName, lastName } = form.values;

  return (
    <RegistrationForm
      step={2}
      title={t('registration_name_label')}
      form={form}
      submit={t('registration_SMS_submit_button_title')}
      isWaiting={!firstName || !lastName}
    >
      <h2 className={styles.question}>{t('registration_you_are_registered')}</h2>
      <NameFields field={form.field} />
    </RegistrationForm>
  );
}
