import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { SpokenText } from '../../design/text/SpokenText';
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
export function NewPasswordField({ maxLength, onChange, ...field }: Props) {
  const { value, error } = field;
  /** Typing stops at the limit. What is pasted or suggested by the phone is never cut: nobody would know the password that is left. */
  const change = (text: string): void => {
    const isTypedBeyond = text.length > maxLength && text.length === value.length + 1;
    if (!isTypedBeyond) onChange(text);
  };
  const isWeak = error !== undefined && !isGoodPassword(value);
  return (
    <>
      <TextField type="password" autoComplete="new-password" {...field} onChange={change} error={isWeak ? ' ' : error} />
      <PasswordRules password={value} isChecked={isWeak} />
      {isWeak && <SpokenText role="alert">{error}</SpokenText>}
    </>
  );
}
