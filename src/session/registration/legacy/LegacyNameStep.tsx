import { useTexts } from '../../../l10n/useTexts';
import styles from '../LegacyStep.module.css';
import { NameFields } from '../NameFields';
import { RegistrationForm } from '../RegistrationForm';
import type { StepFrame } from '../RegistrationScreen';
import { useNameForm } from '../useNameForm';

interface Props {
  readonly frame: StepFrame;
  readonly send: () => Promise<void>;
}

export function LegacyNameStep({ frame, send }: Props) {
  const form = useNameForm(send);
  const { t } = useTexts();
  return (
    <RegistrationForm {...frame} form={form} submit={t('registration_name_confirm_button_title')}>
      <div className={styles.step}>
        <p className={styles.question}>{t('registration_name_page_note')}</p>
        <NameFields field={form.field} />
      </div>
    </RegistrationForm>
  );
}
