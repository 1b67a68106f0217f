import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import styles from './CodeField.module.css';

/** A single field: codes are pasted, autofilled and of any length. */
export function CodeField(field: FieldBinding<string>) {
  const { t } = useTexts();
  return (
    <div className={styles.code}>
      <TextField
        label={t('registration_SMS_code')}
        inputMode="numeric"
        autoComplete="one-time-code"
        enterKeyHint="done"
        hasAutoFocus
        {...field}
      />
    </div>
  );
}
