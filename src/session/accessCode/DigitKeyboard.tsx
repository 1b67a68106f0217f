import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { classes } from '../../design/classes';
import { Icon } from '../../design/icons/Icon';
import { latinDigits } from '../../l10n/latinDigits';
import { useTexts } from '../../l10n/useTexts';
import styles from './DigitKeyboard.module.css';

export type Key = '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | 'delete';

const digits = ['1', '2', '3', '4', '5', '6', '7', '8', '9'] as const satisfies readonly Key[];

interface Props {
  readonly onKey: (key: Key) => void;
  readonly onExit?: () => void;
  /** Only deleting is possible. */
  readonly isFull?: boolean;
}

function keyOf({ key }: KeyboardEvent): Key | undefined {
  if (key === 'Backspace') return 'delete';
  const typed = latinDigits(key);
  return typed === '0' ? typed : digits.find((digit) => digit === typed);
}

/** Number pad for access codes. Physical keyboards work too. */
export function DigitKeyboard({ onKey, onExit, isFull = false }: Props) {
  const { t } = useTexts();
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const key = keyOf(event);
    if (!key || event.repeat || event.ctrlKey || event.metaKey || event.altKey) return;
    event.preventDefault();
    onKey(key);
  });

  useEffect(() => {
    const listen = (event: KeyboardEvent): void => onKeyDown(event);
    document.addEventListener('keydown', listen);
    return () => document.removeEventListener('keydown', listen);
  }, []);

  return (
    // The layout is the same in every language.
    <div className={styles.keyboard} dir="ltr">
      {digits.map((digit) => (
        <PadKey key={digit} onPress={() => onKey(digit)}>
          {digit}
        </PadKey>
      ))}
      {onExit ? (
        <PadKey className={styles.exit} onPress={onExit}>
          {t('digit_keyboard_exit_button')}
        </PadKey>
      ) : (
        <span />
      )}
      <PadKey onPress={() => onKey('0')}>0</PadKey>
      <PadKey className={classes(styles.delete, isFull && styles.next)} label={t('label_clear')} onPress={() => onKey('delete')}>
        <Icon name="backspace" size={26} />
      </PadKey>
    </div>
  );
}

interface PadKeyProps {
  readonly onPress: () => void;
  readonly label?: string;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

const clickDelay = 400;

/** Reacts to the touch itself: when two quick thumbs overlap, browsers send no click for the second one. */
function PadKey({ onPress, label, className, children }: PadKeyProps) {
  const lastTouch = useRef(Number.NEGATIVE_INFINITY);
  return (
    <button
      type="button"
      className={classes(styles.key, className)}
      aria-label={label}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        lastTouch.current = Number.POSITIVE_INFINITY;
        onPress();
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
        if (event.timeStamp - lastTouch.current > clickDelay) onPress();
      }}
    >
      {children}
    </button>
  );
}
