import { Loggers } from '../../../core/log/loggers';
import { useService } from '../../../core/services';
import { useHolder, useHolderState } from '../../../core/state/useHolder';
import { Button } from '../../../design/controls/Button';
import { StateView } from '../../../design/feedback/StateView';
import { formatDurationClock } from '../../../l10n/formatDurationClock';
import { useTexts } from '../../../l10n/useTexts';
import { Analytics } from '../../../platform/analytics/analytics';
import { CodeField } from '../CodeField';
import { CodeHolder } from '../codeHolder';
import styles from '../LegacyStep.module.css';
import { RegistrationForm } from '../RegistrationForm';
import type { StepFrame } from '../RegistrationScreen';
import { useCodeForm } from '../useCodeForm';
import { useRegistration } from '../useRegistration';

interface Props {
  readonly frame: StepFrame;
  readonly onAccepted: () => void;
}

export function LegacyCodeStep({ frame, onAccepted }: Props) {
  const registration = useRegistration();
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowConfirmationCode');
  const { t } = useTexts();
  const holder = useHolder(() => new CodeHolder({ registration, analytics, onAccepted, log }));
  const state = useHolderState(holder);
  const form = useCodeForm(holder);
  const phone = registration.lead?.contacts.phone.text ?? '';

  return (
    <StateView state={state}>
      {({ remaining, isResending }) => (
        <RegistrationForm
          {...frame}
          form={form}
          submit={t('registration_SMS_submit_button_title')}
          below={
            <Button
              variant="text"
              size="large"
              isBusy={isResending}
              isDisabled={remaining > 0}
              onPress={() => {
                form.change({ code: '' });
                form.resend();
              }}
            >
              {remaining > 0
                ? t('request_again_button_timer_caption', { timer: formatDurationClock(remaining, { showHours: false }) })
                : t('request_again_button_caption')}
            </Button>
          }
        >
          <div className={styles.step}>
            <p className={styles.question}>{t('registration_SMS_page_note', { phone })}</p>
            <CodeField {...form.field('code')} />
          </div>
        </RegistrationForm>
      )}
    </StateView>
  );
}
