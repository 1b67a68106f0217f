import { type ReactNode, useId, useState } from 'react';
import { type Decimal, max as larger, parseDecimal, min as smaller, zero } from '../../core/decimal';
import { decimalMark } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { SpokenText } from '../controls/SpokenText';
import styles from './NumericStepperField.module.css';
import { RepeatButton } from './RepeatButton';

interface Props {
  readonly label: string;
  /** The text as typed: an exact decimal once it is one. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** In place of a plain step, where the next value depends on more than the last. `count` rises while a button is held. */
  readonly onStep?: ((direction: 1 | -1, count: number) => void) | undefined;
  readonly step: Decimal;
  readonly min?: Decimal | undefined;
  readonly max?: Decimal | undefined;
  /** How many decimals a stepped value shows. */
  readonly digits: number;
  readonly error?: string | undefined;
  /** Below the number: the unit, or what the value means in money. */
  readonly suffix?: ReactNode;
  /** Where an empty field starts when it is stepped: the market price, for example. */
  readonly start?: Decimal | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly onFocus?: (() => void) | undefined;
  readonly onBlur?: (() => void) | undefined;
  readonly name?: string | undefined;
}

const typed = /^\d*[.,]?\d*$/;

/** A bound that moves with the market makes no other error of it. */
const kindOf = (error: string | undefined): string | undefined => error?.replace(/[\d.,\s]+/g, '');

/** A number between minus and plus; held, they run. */
export function NumericStepperField({
  label,
  value,
  onChange,
  onStep,
  step,
  min,
  max,
  digits,
  error,
  suffix,
  start,
  isDisabled,
  onFocus,
  onBlur,
  name,
}: Props) {
  const id = useId();
  const { t } = useTexts();
  const number = parseDecimal(value);
  const [spoken, setSpoken] = useState(error);
  if (kindOf(spoken) !== kindOf(error)) setSpoken(error);

  const move = (direction: 1 | -1, count = 1): void => {
    if (onStep) {
      onStep(direction, count);
      return;
    }
    const next = number ? number.plus(step.times(direction)) : (start ?? min ?? zero);
    const raised = larger(next, min ?? zero);
    onChange((max ? smaller(raised, max) : raised).toFixed(digits));
  };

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
          isDisabled={isDisabled || (min && number?.lte(min))}
          onStep={(count) => move(-1, count)}
          className={styles.step}
        />
        <div className={styles.middle}>
          <label htmlFor={id}>{label}</label>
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
            onChange={(event) => typed.test(event.target.value) && onChange(event.target.value)}
            onKeyDown={(event) => {
              if (event.key === 'Enter') {
                event.preventDefault();
                event.currentTarget.blur();
              }
              if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
              event.preventDefault();
              move(event.key === 'ArrowUp' ? 1 : -1);
            }}
            onFocus={onFocus}
            onBlur={onBlur}
          />
          {suffix && <small>{suffix}</small>}
        </div>
        <RepeatButton
          icon="plus"
          label={`${t('label_increase')}: ${label}`}
          isDisabled={isDisabled || (max && number?.gte(max))}
          onStep={(count) => move(1, count)}
          className={styles.step}
        />
      </div>
    </div>
  );
}
