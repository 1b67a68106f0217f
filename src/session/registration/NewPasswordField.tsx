import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { PasswordRules } from '../pieces/PasswordRules';

const longest = 16;

interface Props extends FieldBinding<string> {
  readonly hasAutoFocus?: boolean;
}

export function NewPasswordField(field: Props) {
  const { t } = useTexts();
  return (
    <>
      <TextField
        label={t('registration_password_label')}
        type="password"
        autoComplete="new-password"
        enterKeyHint="done"
        maxLength={longest}
        {...field}
      />
      <PasswordRules password={field.value} isChecked={field.error !== undefined} />
    </>
  );
}
