import { type ReactNode, useId, useState } from 'react';
import { Icon } from '../icons/Icon';
import { FieldFrame, type FieldProps } from './FieldFrame';
import styles from './PickField.module.css';

/** Props for fields that open a list of choices. */
export type PickProps = Omit<FieldProps, 'name'>;

interface Props extends PickProps {
  /** Text of the selected choice; empty for none. */
  readonly text: string;
  readonly start?: ReactNode;
  /** Renders the sheet. */
  readonly children: (isOpen: boolean, close: () => void) => ReactNode;
}

/** Looks like a text field and opens a sheet. The whole box is a button. */
export function PickField({ label, text, start, error, hint, isDisabled, onFocus, onBlur, children }: Props) {
  const id = useId();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <FieldFrame
        {...{ id, label, error, hint, isDisabled }}
        start={start && <span className={styles.start}>{start}</span>}
        end={
          <span className={styles.arrow}>
            <Icon name="chevronDown" size={20} />
          </span>
        }
      >
        <button
          id={id}
          type="button"
          className={styles.button}
          aria-haspopup="dialog"
          aria-label={text ? `${label}: ${text}` : label}
          aria-describedby={`${id}-note`}
          data-wrong={error ? true : undefined}
          disabled={isDisabled}
          onClick={() => setOpen(true)}
          onFocus={onFocus}
          onBlur={onBlur}
        >
          {text}
        </button>
      </FieldFrame>
      {children(isOpen, () => setOpen(false))}
    </>
  );
}
