import { type PointerEvent, useRef, useState } from 'react';
import type { ChoiceProps } from './choiceProps';
import styles from './Toggle.module.css';

/** Pixels by which a finger slides the switch, and does not only press it. */
const slack = 8;

/** Only the switch. The label is for screen readers; the row around it shows its own text. */
export function Toggle({ label, value, onChange, name, error, isDisabled }: ChoiceProps<string>) {
  const start = useRef<number>(undefined);
  /** Where the finger has slid it. It counts on release: browsers ask for permissions only then. */
  const [slid, setSlid] = useState<boolean>();
  const isSlid = useRef(false);

  const slide = ({ clientX, currentTarget }: PointerEvent): void => {
    if (start.current === undefined || Math.abs(clientX - start.current) < slack) return;
    setSlid(clientX > start.current === (getComputedStyle(currentTarget).direction === 'ltr'));
    start.current = clientX;
    isSlid.current = true;
  };
  const cancel = (): void => {
    start.current = undefined;
    setSlid(undefined);
  };

  return (
    <button
      type="button"
      role="switch"
      name={name}
      className={styles.toggle}
      aria-checked={slid ?? value}
      aria-label={error ? `${label}: ${error}` : label}
      data-wrong={error ? true : undefined}
      disabled={isDisabled || !onChange}
      onPointerDown={({ clientX }) => {
        start.current = clientX;
        isSlid.current = false;
      }}
      onPointerMove={slide}
      onPointerUp={() => {
        if (slid !== undefined && slid !== value) onChange?.(slid);
        cancel();
      }}
      onPointerCancel={cancel}
      onPointerLeave={cancel}
      onClick={({ detail }) => {
        // After a short slide, browsers send a click, too.
        if (detail === 0 || !isSlid.current) onChange?.(!value);
      }}
    >
      <span className={styles.track} />
    </button>
  );
}
