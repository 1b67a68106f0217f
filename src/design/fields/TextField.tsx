import { type HTMLInputTypeAttribute, type ReactNode, type Ref, useId, useRef, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { FieldFrame } from './FieldFrame';
import { focusNext } from './focusNext';

interface TextFieldProps {
  readonly label: string;
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly error?: string | undefined;
  readonly hint?: string | undefined;
  readonly placeholder?: string | undefined;
  readonly type?: HTMLInputTypeAttribute | undefined;
  readonly inputMode?: 'text' | 'decimal' | 'numeric' | 'tel' | 'email' | 'search' | 'url' | undefined;
  readonly autoComplete?: string | undefined;
  readonly autoCapitalize?: 'none' | 'sentences' | 'words' | 'characters' | undefined;
  readonly enterKeyHint?: 'next' | 'done' | 'go' | 'search' | 'send' | undefined;
  readonly maxLength?: number | undefined;
  readonly name?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly isReadOnly?: boolean | undefined;
  readonly isClearable?: boolean | undefined;
  readonly hasAutoFocus?: boolean | undefined;
  readonly onFocus?: (() => void) | undefined;
  readonly onBlur?: (() => void) | undefined;
  /** Before the text, such as a flag or a currency. */
  readonly start?: ReactNode;
  /** After the text: a button that belongs to the field. */
  readonly action?: ReactNode;
  readonly inputRef?: Ref<HTMLInputElement> | undefined;
}

export function TextField({
  label,
  value,
  onChange,
  error,
  hint,
  placeholder,
  type = 'text',
  inputMode,
  autoComplete,
  autoCapitalize = 'none',
  enterKeyHint,
  maxLength,
  name,
  isDisabled,
  isReadOnly,
  isClearable,
  hasAutoFocus,
  onFocus,
  onBlur,
  start,
  action,
  inputRef,
}: TextFieldProps) {
  const id = useId();
  const { t } = useTexts();
  const [isShown, setShown] = useState(false);
  const frame = useRef<HTMLDivElement>(null);
  const isPassword = type === 'password';

  const clear = (): void => {
    onChange('');
    frame.current?.querySelector('input')?.focus();
  };

  return (
    <div ref={frame}>
      <FieldFrame
        id={id}
        label={label}
        error={error}
        hint={hint}
        isDisabled={isDisabled}
        start={start}
        end={
          <>
            {isClearable && !isDisabled && value !== '' && (
              <IconButton icon="clear" size={20} tone="quiet" label={t('label_clear')} onPress={clear} />
            )}
            {isPassword && (
              <IconButton
                icon={isShown ? 'eyeOff' : 'eye'}
                tone="quiet"
                label={t(isShown ? 'label_hide_password' : 'label_show_password')}
                onPress={() => setShown(!isShown)}
              />
            )}
            {action}
          </>
        }
      >
        <input
          ref={inputRef}
          id={id}
          name={name}
          type={isPassword && isShown ? 'text' : type}
          value={value}
          placeholder={placeholder}
          inputMode={inputMode}
          autoComplete={autoComplete}
          autoCapitalize={autoCapitalize}
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint={enterKeyHint}
          maxLength={maxLength}
          disabled={isDisabled}
          readOnly={isReadOnly}
          // biome-ignore lint/a11y/noAutofocus: only where the page is about this field alone
          autoFocus={hasAutoFocus}
          aria-invalid={error ? true : undefined}
          aria-describedby={`${id}-note`}
          onChange={(event) => onChange(event.target.value)}
          onKeyDown={focusNext}
          onFocus={onFocus}
          onBlur={onBlur}
        />
      </FieldFrame>
    </div>
  );
}
