import { SpokenText } from '../../design/controls/SpokenText';
import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { PasswordRules } from './PasswordRules';
import { isGoodPassword } from './passwordRules';

interface Props extends FieldBinding<string> {
  readonly label: string;
  readonly maxLength: number;
  readonly enterKeyHint: 'next' | 'done';
  readonly hasAutoFocus?: boolean;
  readonly isReadOnly?: boolean;
}

/** A password is chosen, not remembered: what it still needs stands below the field, and needs no other words there. */
export function NewPasswordField(field: Props) {
  const { value, error } = field;
  const isWeak = error !== undefined && !isGoodPassword(value);
  return (
    <>
      <TextField type="password" autoComplete="new-password" {...field} error={isWeak ? ' ' : error} />
      <PasswordRules password={value} isChecked={isWeak} />
      {isWeak && <SpokenText role="alert">{error}</SpokenText>}
    </>
  );
}
