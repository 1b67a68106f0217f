import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { StateView } from '../../design/feedback/StateView';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { CodeNotice } from '../pieces/CodeNotice';
import { ResendRow } from '../pieces/ResendRow';
import { CodeField } from './CodeField';
import { CodeHolder } from './codeHolder';
import { RegistrationForm } from './RegistrationForm';
import { useCodeForm } from './useCodeForm';
import { useRegistration } from './useRegistration';

/** Verifies the contacts by a code. */
export function CodePage() {
  const registration = useRegistration();
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const holder = useHolder(() => {
    const onAccepted = (): void => navigation.replace(routes.registrationName.location());
    return new CodeHolder({ registration, analytics, onAccepted, log });
  });
  const state = useHolderState(holder);
  const form = useCodeForm(holder);
  const { email = '', phone } = registration.lead?.contacts ?? {};

  return (
    <StateView state={state}>
      {(resending) => (
        <RegistrationForm
          step={1}
          title={t('verify_its_you')}
          form={form}
          submit={t('registration_SMS_submit_button_title')}
          isWaiting={!form.values.code}
        >
          <CodeNotice targets={[email, phone?.text ?? '']} />
          <CodeField {...form.field('code')} />
          <ResendRow {...resending} onResend={form.resend} />
        </RegistrationForm>
      )}
    </StateView>
  );
}
