import { type ReactNode, useId, useState } from 'react';
import { latinDigits } from '../../l10n/latinDigits';
import { decimalMark } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { SpokenText } from '../text/SpokenText';
import { endTyping } from '../typing/endTyping';
import { isTyped } from '../typing/isTyped';
import { keepFocus } from '../typing/keepFocus';
import { pastedNumber } from '../typing/pastedNumber';
import type { FieldProps } from './FieldFrame';
import styles from './NumericStepperField.module.css';
import { RepeatButton } from './RepeatButton';

interface Props extends Omit<FieldProps, 'hint'> {
  /** The text as typed; it may not be a valid number yet. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** `count` grows while a button is held. */
  readonly onStep: (isUp: boolean, count: number) => void;
  /** Below the number: the unit, or its value in money. */
  readonly suffix?: ReactNode;
}

const typed = /^\d*[.,]?\d*$/;

/** An error that only differs in its numbers is the same one: limits change with the market. */
const kindOf = (error: string | undefined): string | undefined => error?.replace(/[\d.,\s]+/g, '');

/** A number between minus and plus buttons. Holding one repeats the step. */
export function NumericStepperField({ label, value, onChange, onStep, error, suffix, isDisabled, onFocus, onBlur, name }: Props) {
  const id = useId();
  const { t } = useTexts();
  const [spoken, setSpoken] = useState(error);
  if (kindOf(spoken) !== kindOf(error)) setSpoken(error);

  return (
    <div className={styles.field}>
      <SpokenText role="alert">{spoken}</SpokenText>
      {error && (
        <p id={`${id}-error`} className={styles.bubble} aria-hidden="true">
          {error}
        </p>
      )}
      <div className={styles.box} data-wrong={error ? true : undefined} data-disabled={isDisabled || undefined}>
        <RepeatButton
          icon="minus"
          label={`${t('label_decrease')}: ${label}`}
          isDisabled={isDisabled}
          onStep={(count) => onStep(false, count)}
          className={styles.step}
        />
        <div className={styles.middle}>
          <label htmlFor={id} onMouseDown={keepFocus}>
            {label}
          </label>
          <input
            id={id}
            name={name}
            value={value.replace(/[.,]/, decimalMark())}
            inputMode="decimal"
            autoComplete="off"
            placeholder="–"
            enterKeyHint="done"
            maxLength={20}
            disabled={isDisabled}
            aria-invalid={error ? true : undefined}
            aria-describedby={error ? `${id}-error` : undefined}
            onChange={({ target, nativeEvent }) => {
              const text = isTyped(nativeEvent) ? latinDigits(target.value).trim() : pastedNumber(target.value, decimalMark());
              if (typed.test(text)) onChange(text);
            }}
            onKeyDown={(event) => {
              endTyping(event);
              if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
              event.preventDefault();
              onStep(event.key === 'ArrowUp', 1);
            }}
            onFocus={onFocus}
            onBlur={onBlur}
          />
          {suffix && <small>{suffix}</small>}
        </div>
        <RepeatButton
          icon="plus"
          label={`${t('label_increase')}: ${label}`}
          isDisabled={isDisabled}
          onStep={(count) => onStep(true, count)}
          className={styles.step}
        />
      </div>
    </div>
  );
}
