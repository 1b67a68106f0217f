import { useId } from 'react';
import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { SpokenText } from '../../design/text/SpokenText';
import { useTexts } from '../../l10n/useTexts';
import { PasswordRuleList } from './PasswordRuleList';
import { isGoodPassword, suggestionRules } from './passwordRules';

interface Props extends FieldBinding<string> {
  readonly label: string;
  /** Password managers store it with the password. */
  readonly userName: string;
  readonly maxLength: number;
  readonly enterKeyHint: 'next' | 'done';
  readonly hasAutoFocus?: boolean;
  readonly isReadOnly?: boolean;
}

/** A field for a new password, with the unmet rules below it. */
export function NewPasswordField({ userName, maxLength, onChange, ...field }: Props) {
  const { value, error } = field;
  const { t } = useTexts();
  const id = useId();
  /** Typing stops at the limit. Pasted and generated passwords are never cut, because the user would not know the rest. */
  const change = (text: string): void => {
    const isTypedBeyond = text.length > maxLength && text.length === value.length + 1;
    if (!isTypedBeyond) onChange(text);
  };
  const isWeak = error !== undefined && !isGoodPassword(value);
  return (
    <>
      <input autoComplete="username" value={userName} readOnly hidden />
      <TextField
        type="password"
        autoComplete="new-password"
        passwordrules={suggestionRules}
        maxLength={maxLength}
        {...field}
        onChange={change}
        describedBy={id}
        error={isWeak ? ' ' : error}
      />
      <PasswordRuleList id={id} password={value} isChecked={isWeak} />
      {isWeak && <SpokenText role="alert">{`${t('label_not_met')}: ${error}`}</SpokenText>}
    </>
  );
}
