import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { classes } from '../../design/classes';
import { Icon } from '../../design/icons/Icon';
import { openModals } from '../../design/openModals';
import spoken from '../../design/text/SpokenText.module.css';
import { keepFocus } from '../../design/typing/keepFocus';
import { useAutoFocus } from '../../design/typing/useAutoFocus';
import { latinDigits } from '../../l10n/latinDigits';
import { useTexts } from '../../l10n/useTexts';
import styles from './DigitKeyboard.module.css';

const digits = ['1', '2', '3', '4', '5', '6', '7', '8', '9'] as const;

type Digit = (typeof digits)[number] | '0';
export type Key = Digit | 'delete';

const isDigit = (text: string): text is Digit => /^\d$/.test(text);

interface Props {
  /** What is typed, for screen readers. */
  readonly label: string;
  /** `time`: when the finger did it, because slow phones handle it later. */
  readonly onKey: (key: Key, time: number) => void;
  readonly onExit?: () => void;
  /** Only deleting is possible. */
  readonly isFull?: boolean;
}

function keyOf({ key }: KeyboardEvent): Key | undefined {
  if (key === 'Backspace') return 'delete';
  const typed = latinDigits(key);
  return isDigit(typed) ? typed : undefined;
}

/** Keys belong to the field or layer that has the focus, as in the support chat. */
const isTaken = ({ target }: KeyboardEvent, own: HTMLInputElement | null): boolean =>
  openModals.value.length > 0 || (target instanceof Element && target !== own && target.matches('input, select, textarea'));

/** Number pad for access codes. Physical keyboards work too. */
export function DigitKeyboard({ label, onKey, onExit, isFull = false }: Props) {
  const { t } = useTexts();
  const field = useRef<HTMLInputElement>(null);
  const [hasFocus, setHasFocus] = useState(false);
  // Screen readers on computers pass digits on only to a field.
  useAutoFocus(field, matchMedia('(hover: hover)').matches && openModals.value.length === 0);
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const key = keyOf(event);
    if (!key || event.repeat || event.ctrlKey || event.metaKey || event.altKey || isTaken(event, field.current)) return;
    event.preventDefault();
    onKey(key, event.timeStamp);
  });

  useEffect(() => {
    const listen = (event: KeyboardEvent): void => onKeyDown(event);
    document.addEventListener('keydown', listen);
    return () => document.removeEventListener('keydown', listen);
  }, []);

  return (
    // The layout is the same in every language.
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps the focus in the field
    <div className={styles.keyboard} dir="ltr" onMouseDown={keepFocus}>
      <input
        ref={field}
        className={spoken.text}
        // Screen readers do not say what is typed into a password. When one gets the focus, Firefox covers the keys with its passwords.
        type={hasFocus ? 'password' : 'text'}
        onFocus={() => setHasFocus(true)}
        onBlur={() => setHasFocus(false)}
        // Browsers neither fill nor save such a code.
        autoComplete="one-time-code"
        inputMode="none"
        aria-label={label}
        value=""
        // From keyboards that report no keys.
        onChange={({ target, timeStamp }) => {
          const digit = latinDigits(target.value);
          if (isDigit(digit)) onKey(digit, timeStamp);
        }}
      />
      {digits.map((digit) => (
        <DigitKey key={digit} digit={digit} onPress={onKey} />
      ))}
      {onExit ? (
        <button type="button" className={classes(styles.key, styles.exit)} onClick={onExit}>
          {t('digit_keyboard_exit_button')}
        </button>
      ) : (
        <span />
      )}
      <DigitKey digit="0" onPress={onKey} />
      <button
        type="button"
        className={classes(styles.key, styles.delete, isFull && styles.next)}
        aria-label={t('label_clear')}
        onClick={({ timeStamp }) => onKey('delete', timeStamp)}
      >
        <Icon name="backspace" size={26} />
      </button>
    </div>
  );
}

interface DigitKeyProps {
  readonly digit: Digit;
  readonly onPress: (digit: Digit, time: number) => void;
}

const clickDelay = 400;

/** Reacts to the touch itself: when two quick thumbs overlap, browsers send no click for the second one. */
function DigitKey({ digit, onPress }: DigitKeyProps) {
  const lastTouch = useRef(Number.NEGATIVE_INFINITY);
  return (
    <button
      type="button"
      className={styles.key}
      onPointerDown={(event) => {
        // Ctrl+click is the right click of a Mac.
        if (event.button !== 0 || event.ctrlKey) return;
        lastTouch.current = Number.POSITIVE_INFINITY;
        onPress(digit, event.timeStamp);
      }}
      onPointerUp={(event) => {
        lastTouch.current = event.timeStamp;
      }}
      onPointerCancel={(event) => {
        lastTouch.current = event.timeStamp;
      }}
      onPointerLeave={(event) => {
        lastTouch.current = Math.min(lastTouch.current, event.timeStamp);
      }}
      onClick={(event) => {
        // Only clicks without a touch: Enter, the space bar or a screen reader.
        if (event.timeStamp - lastTouch.current > clickDelay) onPress(digit, event.timeStamp);
      }}
    >
      {digit}
    </button>
  );
}
