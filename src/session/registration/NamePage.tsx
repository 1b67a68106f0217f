import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import { useService } from '../../core/services';
import { useHolder } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { Form } from '../../design/form/Form';
import { useTexts } from '../../l10n/useTexts';
import { NameFields } from './NameFields';
import styles from './NamePage.module.css';
import { NameHolder } from './nameHolder';
import { RegistrationScreen } from './RegistrationScreen';
import { Registration } from './registration';
import { useNameForm } from './useNameForm';

export function NamePage() {
  const registration = useService(Registration);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const holder = useHolder(() => new NameHolder({ registration, navigation, log }));
  const form = useNameForm(() => holder.send({ type: 'SubmitNameEvent' }));
  const { firstName, lastName } = form.values;

  return (
    <Form form={form}>
      <RegistrationScreen
        step={2}
        title={t('registration_name_label')}
        footer={
          <Button type="submit" isBusy={form.isBusy} isDisabled={!firstName || !lastName}>
            {t('registration_SMS_submit_button_title')}
          </Button>
        }
      >
        <h2 className={styles.question}>{t('registration_you_are_registered')}</h2>
        <NameFields field={form.field} />
      </RegistrationScreen>
    </Form>
  );
}
