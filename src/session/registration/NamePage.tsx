import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { loggedTask } from '../../core/state/loggedTask';
import { useIsMounted } from '../../core/state/useIsMounted';
import { useTexts } from '../../l10n/useTexts';
import { beginAnew } from './model/beginAnew';
import { NameFields } from './NameFields';
import styles from './NamePage.module.css';
import { RegistrationForm } from './RegistrationForm';
import { useNameForm } from './useNameForm';
import { useRegistration } from './useRegistration';

export function NamePage() {
  const registration = useRegistration();
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const isMounted = useIsMounted();
  const form = useNameForm(() =>
    loggedTask({ log, tag: 'EnterNameBloc', event: 'SubmitNameEvent' }, async () => {
      await registration.storeNames('pages').catch(beginAnew(navigation, isMounted));
      if (isMounted.current) void navigation.push(routes.registrationPassword.location());
    }),
  );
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
