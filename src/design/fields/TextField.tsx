import { type ComponentProps, useId, useRef, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { focusNext } from '../typing/focusNext';
import { useAutoFocus } from '../typing/useAutoFocus';
import { FieldFrame, type FieldProps } from './FieldFrame';

/** Hints for the on-screen keyboard. */
type Typing = Pick<
  ComponentProps<'input'>,
  'placeholder' | 'inputMode' | 'autoComplete' | 'autoCapitalize' | 'autoFocus' | 'enterKeyHint' | 'maxLength' | 'passwordrules'
>;

interface Props extends FieldProps, Typing {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly type?: 'text' | 'email' | 'password' | undefined;
  readonly isReadOnly?: boolean | undefined;
  readonly isOptional?: boolean | undefined;
  readonly isClearable?: boolean | undefined;
  readonly hasAutoFocus?: boolean | undefined;
  /** Id of further text about the field. */
  readonly describedBy?: string | undefined;
}

export function TextField({
  label,
  value,
  onChange,
  error,
  hint,
  type = 'text',
  isDisabled,
  isReadOnly,
  isOptional,
  isClearable,
  hasAutoFocus,
  describedBy,
  ...input
}: Props) {
  const id = useId();
  const { t } = useTexts();
  const [isShown, setShown] = useState(false);
  const field = useRef<HTMLInputElement>(null);
  useAutoFocus(field, hasAutoFocus ?? false);
  const isPassword = type === 'password';

  const clear = (): void => {
    onChange('');
    field.current?.focus();
  };

  return (
    <div>
      <FieldFrame
        {...{ id, label, error, hint, isDisabled }}
        end={
          <>
            {isClearable && !isDisabled && value !== '' && (
              <IconButton icon="clear" size={20} tone="quiet" label={t('label_clear')} isInField onPress={clear} />
            )}
            {isPassword && (
              <IconButton
                icon={isShown ? 'eyeOff' : 'eye'}
                tone="quiet"
                isInField
                label={t(isShown ? 'label_hide_password' : 'label_show_password')}
                onPress={() => setShown(!isShown)}
              />
            )}
          </>
        }
      >
        <input
          autoCapitalize="none"
          {...input}
          ref={field}
          id={id}
          type={isPassword && isShown ? 'text' : type}
          value={value}
          autoCorrect="off"
          spellCheck={false}
          disabled={isDisabled}
          readOnly={isReadOnly}
          aria-required={!isOptional}
          aria-invalid={error ? true : undefined}
          aria-describedby={describedBy ? `${id}-note ${describedBy}` : `${id}-note`}
          onChange={({ target }) => onChange(target.value)}
          onKeyDown={focusNext}
          // Otherwise the browser would cut a pasted or suggested password, and the user would not know its end.
          onBeforeInput={({ data, currentTarget }) => isPassword && data.length > 1 && currentTarget.removeAttribute('maxlength')}
        />
      </FieldFrame>
    </div>
  );
}
