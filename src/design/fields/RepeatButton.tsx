import { type PointerEvent, type ReactNode, useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { classes } from '../classes';
import { Icon, type IconName } from '../icons/Icon';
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

export function RepeatButton({ icon, label, onStep, isDisabled = false, className, children }: Props) {
  const step = useEffectEvent(onStep);
  const stop = useRef<(() => void) | undefined>(undefined);

  const release = useCallback((): void => {
    stop.current?.();
    stop.current = undefined;
  }, []);
  useEffect(() => {
    if (isDisabled) release();
    return release;
  }, [isDisabled, release]);

  const press = (event: PointerEvent<HTMLButtonElement>): void => {
    if (event.button !== 0 || isDisabled) return;
    release();
    stop.current = startRepeating((count) => step(count));
  };

  return (
    <button
      type="button"
      className={classes(styles.button, className)}
      aria-label={label}
      disabled={isDisabled}
      onPointerDown={press}
      onPointerUp={release}
      onPointerCancel={release}
      onPointerLeave={release}
      onContextMenu={(event) => event.preventDefault()}
      // A click without a pointer comes from the keyboard or a screen reader.
      onClick={(event) => event.detail === 0 && onStep(1)}
    >
      {children ?? (icon && <Icon name={icon} />)}
    </button>
  );
}
