import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { loggedTask } from '../../core/state/loggedTask';
import { useIsMounted } from '../../core/state/useIsMounted';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useForm } from '../../design/form/useForm';
import { TaggedText } from '../../design/text/TaggedText';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { pushWithContact } from '../contact/handedContact';
import { NewPasswordField } from '../pieces/NewPasswordField';
import { longestPassword } from '../pieces/passwordRules';
import { beginAnew } from './model/beginAnew';
import { AccountCreatedFailure, isTaken } from './model/registrationFailures';
import styles from './PasswordPage.module.css';
import { RegistrationScreen } from './RegistrationScreen';
import { useFieldReports } from './useFieldReports';
import { useRegistration } from './useRegistration';
import { useRegistrationChecks } from './useRegistrationChecks';

/** Last step: creates the account and signs the user in. */
export function PasswordPage() {
  const registration = useRegistration();
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const isMounted = useIsMounted();
  const { password: checkPassword } = useRegistrationChecks();
  const form = useFieldReports(
    useForm({
      start: { password: registration.input.password },
      onChange: (typed) => registration.keep(typed),
      checks: { password: checkPassword },
      // The session opens the next page.
      send: () =>
        loggedTask({ log, tag: 'EnterPasswordBloc', event: 'SubmitPasswordEvent' }, async () => {
          analytics.logEvent('reg_2.0_step4_password_submitted');
          await registration.complete('pages').catch(beginAnew(navigation, isMounted));
        }),
      // The contacts are two steps back, and signing in is the way on.
      refusals: (error) => (isTaken(error) ? { password: error.l10n } : undefined),
    }),
  );

  const logIn = (): void => {
    const { phone, phoneCountry, email } = registration.lead?.contacts ?? {};
    pushWithContact(navigation, routes.login.location(), { phone: phone?.nationalNumber, countryIso: phoneCountry?.shortCode, email });
  };

  return (
    <Form isPage form={form}>
      <RegistrationScreen
        step={3}
        title={t('registration_final_step')}
        footer={
          <>
            {(isTaken(form.failure) || form.failure instanceof AccountCreatedFailure) && (
              <p className={styles.note}>
                <TaggedText text={t('registration_have_account_note')} onLink={logIn} />
              </p>
            )}
            <SubmitButton isBusy={form.isBusy}>{t('registration_complete_button')}</SubmitButton>
          </>
        }
      >
        <h2 className={styles.question}>{t('registration_create_password')}</h2>
        <NewPasswordField
          label={t('registration_password_label')}
          userName={registration.input.email}
          maxLength={longestPassword}
          enterKeyHint="done"
          hasAutoFocus
          // Read-only during the submit: a later change would not be sent.
          isReadOnly={form.isBusy}
          {...form.field('password')}
        />
      </RegistrationScreen>
    </Form>
  );
}
