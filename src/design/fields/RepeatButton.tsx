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
  readonly isDisabled?: boolean | undefined;
  readonly className?: string | undefined;
  /** Replaces the icon. */
  readonly children?: ReactNode;
}

/** A mouse means what it presses, at once. */
function clickAndRepeat(onStep: (count: number) => void): Press {
  const cancel = startRepeating(onStep);
  return { cancel, release: cancel, move: () => undefined };
}

export function RepeatButton({ icon, label, onStep, isDisabled = false, className, children }: Props) {
  const step = useEffectEvent(onStep);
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
    if (event.button !== 0 || isDisabled) return;
    cancel();
    const repeat = event.pointerType === 'mouse' ? clickAndRepeat : pressAndRepeat;
    current.current = repeat((count) => step(count), event);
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
      onPointerCancel={cancel}
      onPointerLeave={cancel}
      onContextMenu={(event) => event.preventDefault()}
      // A click without a pointer comes from the keyboard or a screen reader.
      onClick={(event) => event.detail === 0 && onStep(1)}
    >
      {children ?? (icon && <Icon name={icon} />)}
    </button>
  );
}
