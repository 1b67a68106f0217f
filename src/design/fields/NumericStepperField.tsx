import { type ReactNode, useId, useState } from 'react';
import { latinDigits } from '../../l10n/latinDigits';
import { decimalSeparator } from '../../l10n/money';
import { readNumber } from '../../l10n/readNumber';
import { useTexts } from '../../l10n/useTexts';
import { guardSecondTap } from '../layers/guardSecondTap';
import { SpokenText } from '../text/SpokenText';
import { correctText } from '../typing/correctText';
import { keepFocus } from '../typing/keepFocus';
import { typedNumber } from '../typing/typedNumber';
import type { FieldProps } from './FieldFrame';
import styles from './NumericStepperField.module.css';
import { RepeatButton } from './RepeatButton';

interface Props extends Omit<FieldProps, 'hint'> {
  /** Plain text with a point before the decimals. Text that is not a number is passed on as typed. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** `count` grows while a button is held. */
  readonly onStep: (isUp: boolean, count: number) => void;
  /** How many decimals the value may have. */
  readonly digits: number;
  /**
   * `centred`: label above the value; `row`: label at the start, for groups of fields; `figure`: the main value of a page;
   * `bare`: label for screen readers only, for a section that has the same title.
   */
  readonly look?: 'centred' | 'row' | 'figure' | 'bare';
  /** Below the label of a `row`: the unit. */
  readonly unit?: ReactNode;
  /** Below the value. An error replaces it. */
  readonly note?: ReactNode;
  /** Beside the minus and plus buttons: larger steps. */
  readonly before?: ReactNode;
  readonly after?: ReactNode;
}

/** An error that only differs in its numbers is the same one: limits change with the market. */
const kindOf = (error: string | undefined): string | undefined => error?.replace(/[\d.,\s]+/g, '');

/** In digits. Separators take half as much. */
const widthOf = (text: string): number => Math.max(1, text.length - text.replace(/\d/g, '').length / 2);

/** A number between minus and plus buttons. Holding one repeats the step. */
export function NumericStepperField({
  label,
  value,
  onChange,
  onStep,
  digits,
  look = 'centred',
  unit,
  note,
  before,
  after,
  error,
  isDisabled,
  onFocus,
  onBlur,
  name,
}: Props) {
  const id = useId();
  const { t } = useTexts();
  const [spoken, setSpoken] = useState(error);
  if (kindOf(spoken) !== kindOf(error)) setSpoken(error);
  // Screen readers read the description of the focused field again whenever it changes, so it keeps its numbers meanwhile.
  const [hasFocus, setFocus] = useState(false);
  const [description, setDescription] = useState(error);
  if (description !== error && !(hasFocus && kindOf(description) === kindOf(error))) setDescription(error);

  const separator = decimalSeparator();
  const plain = (text: string): string => readNumber(text, { separator, digits }) ?? latinDigits(text);
  // "2,33" may continue as "2,330.50". The text stays as typed until the field is left: dropping a character would change the
  // meaning of the next ones.
  const [typed, setTyped] = useState<string>();
  const isAsTyped = typed !== undefined && plain(typed) === value;
  const shown = isAsTyped ? typed : value.replace(/^(\d*)\.(\d*)$/, `$1${separator}$2`);
  // Browsers report an empty spin button as 0, so it begins as a text field. Its role stays the same while the user types.
  const [isUnset, setUnset] = useState(value === '');
  if (typed === undefined && isUnset !== (value === '')) setUnset(value === '');
  // Screen readers notice a change of the focused field only.
  const [isStepped, setStepped] = useState(false);
  const step = (isUp: boolean, count: number): void => {
    setStepped(true);
    onStep(isUp, count);
  };

  return (
    <div className={styles.field} data-look={look} data-wrong={error ? true : undefined} data-disabled={isDisabled || undefined}>
      <SpokenText role="alert">{spoken}</SpokenText>
      <SpokenText role="status">{isStepped && shown}</SpokenText>
      <div className={styles.name}>
        <label htmlFor={id} onMouseDown={keepFocus}>
          {look === 'bare' ? <SpokenText>{label}</SpokenText> : label}
        </label>
        {unit}
      </div>
      {before && <div className={styles.before}>{before}</div>}
      <RepeatButton
        icon="minus"
        label={`${t('label_decrease')}: ${label}`}
        isDisabled={isDisabled}
        onStep={(count) => step(false, count)}
        value={value}
        onRestore={onChange}
        className={styles.minus}
      />
      <span className={styles.box}>
        <input
          id={id}
          name={name}
          className={styles.value}
          style={{ '--digits': widthOf(shown) }}
          value={shown}
          {...(isUnset
            ? { 'aria-description': shown ? undefined : t('label_not_set') }
            : {
                role: 'spinbutton',
                'aria-valuenow': value && !Number.isNaN(Number(value)) ? Number(value) : undefined,
                'aria-valuetext': shown,
              })}
          inputMode="decimal"
          autoComplete="off"
          placeholder="–"
          enterKeyHint="done"
          maxLength={20}
          disabled={isDisabled}
          aria-invalid={error ? true : undefined}
          aria-describedby={error ? `${id}-error` : undefined}
          onChange={({ target, nativeEvent }) => {
            const typedText = typedNumber(target, nativeEvent);
            const text = plain(typedText);
            if (!/^[\d.,\s'’]*$/.test(text)) {
              correctText(target, shown);
              return;
            }
            setStepped(false);
            correctText(target, typedText);
            setTyped(typedText);
            onChange(text);
            // Its error may lie behind the buttons of the page. Not when a price or a step causes one: nothing may move under the finger.
            requestAnimationFrame(() => target.closest('[data-wrong]')?.querySelector('p')?.scrollIntoView({ block: 'nearest' }));
          }}
          onKeyDown={(event) => {
            if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
            event.preventDefault();
            setStepped(false);
            onStep(event.key === 'ArrowUp', 1);
          }}
          onFocus={() => {
            setFocus(true);
            onFocus?.();
          }}
          onBlur={() => {
            setFocus(false);
            setTyped(undefined);
            onBlur?.();
          }}
        />
      </span>
      <RepeatButton
        icon="plus"
        label={`${t('label_increase')}: ${label}`}
        isDisabled={isDisabled}
        onStep={(count) => step(true, count)}
        value={value}
        onRestore={onChange}
        className={styles.plus}
      />
      {after && <div className={styles.after}>{after}</div>}
      <span id={`${id}-error`} hidden>
        {description}
      </span>
      {error ? (
        // It moves other controls: the next of several quick steps would press one of them.
        <p ref={guardSecondTap} className={styles.error} aria-hidden="true">
          {error}
        </p>
      ) : (
        note && <div className={styles.note}>{note}</div>
      )}
    </div>
  );
}
