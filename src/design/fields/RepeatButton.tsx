import { type PointerEvent, type ReactNode, useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { classes } from '../classes';
import { Icon, type IconName } from '../icons/Icon';
import { keepFocus } from '../typing/keepFocus';
import { type Press, pressAndRepeat } from '../typing/pressAndRepeat';
import { startRepeating } from '../typing/startRepeating';
import styles from './RepeatButton.module.css';

interface Props {
  readonly icon?: IconName | undefined;
  readonly label: string;
  /** Called once per press, and repeatedly while the button is held. `count` starts at 1 with every press. */
  readonly onStep: (count: number) => void;
  /** What the steps change, and how to restore it: a finger that scrolls from here takes back its steps. */
  readonly value: string;
  readonly onRestore: (value: string) => void;
  readonly isDisabled?: boolean | undefined;
  readonly className?: string | undefined;
  /** Replaces the icon. */
  readonly children?: ReactNode;
}

/** A mouse means what it presses, at once. */
function clickAndRepeat(onStep: (count: number) => void): Press {
  const cancel = startRepeating(onStep);
  return { cancel, leave: cancel, release: cancel, move: () => undefined };
}

export function RepeatButton({ icon, label, onStep, value, onRestore, isDisabled = false, className, children }: Props) {
  const step = useEffectEvent(onStep);
  const restore = useEffectEvent(onRestore);
  const current = useRef<Press>(undefined);

  const cancel = useCallback((): void => {
    current.current?.cancel();
    current.current = undefined;
  }, []);
  useEffect(() => {
    if (isDisabled) cancel();
    return cancel;
  }, [isDisabled, cancel]);

  const press = (event: PointerEvent<HTMLButtonElement>): void => {
    // Ctrl+click is the right click of a Mac.
    if (event.button !== 0 || event.ctrlKey || isDisabled) return;
    cancel();
    const onRepeat = (count: number): void => step(count);
    current.current = event.pointerType === 'mouse' ? clickAndRepeat(onRepeat) : pressAndRepeat(onRepeat, () => restore(value), event);
  };
  const leave = (): void => {
    current.current?.leave();
    current.current = undefined;
  };

  return (
    <button
      type="button"
      className={classes(styles.button, className)}
      aria-label={label}
      disabled={isDisabled}
      // Otherwise the first step would close the keyboard, and the next one would hit what has moved there.
      onMouseDown={keepFocus}
      onPointerDown={press}
      onPointerMove={(event) => current.current?.move(event)}
      onPointerUp={() => {
        current.current?.release();
        current.current = undefined;
      }}
      onPointerCancel={leave}
      onPointerLeave={leave}
      onContextMenu={(event) => event.preventDefault()}
      // A click without a pointer comes from the keyboard or a screen reader.
      onClick={(event) => event.detail === 0 && onStep(1)}
    >
      {children ?? (icon && <Icon name={icon} />)}
    </button>
  );
}
