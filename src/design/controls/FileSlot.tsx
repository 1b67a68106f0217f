import { type ReactNode, useRef, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { Icon } from '../icons/Icon';
import { SpokenText } from '../text/SpokenText';
import styles from './FileSlot.module.css';
import { IconButton } from './IconButton';
import { Loader } from './Loader';

interface Props {
  /** What belongs here, such as one side of a card. */
  readonly label: string;
  readonly isLabelShown?: boolean | undefined;
  /** Cards and passports are landscape, sheets of paper portrait. */
  readonly shape: 'card' | 'page';
  /** Without it the slot is disabled. */
  readonly onAdd?: (() => unknown) | undefined;
  readonly isBusy?: boolean | undefined;
  /** The picture, once there is one. */
  readonly children?: ReactNode;
  readonly onOpen?: (() => unknown) | undefined;
  /** Without it the picture cannot be removed. */
  readonly onRemove?: (() => unknown) | undefined;
}

/** Slot for the picture of a document, in its shape. One large button, which keeps the focus when the picture arrives. */
export function FileSlot({ label, isLabelShown, shape, onAdd, isBusy, children, onOpen, onRemove }: Props) {
  const { t } = useTexts();
  const button = useRef<HTMLButtonElement>(null);
  const isFilled = Boolean(children);
  const [wasEmpty, setWasEmpty] = useState(!isFilled);
  if (!isFilled && !wasEmpty) setWasEmpty(true);
  const filledLabel = `${label}: ${t('label_picture_added')}`;

  const press = (): void => {
    if (isFilled) onOpen?.();
    else if (!isBusy) onAdd?.();
  };
  const remove = (): void => {
    button.current?.focus();
    onRemove?.();
  };

  return (
    <div className={styles.slot} data-shape={shape}>
      {isLabelShown && (
        <p className={styles.label}>
          <span>{label}</span>
          {isFilled && <Icon name="checkCircleFilled" size={18} />}
        </p>
      )}
      <div className={styles.frame}>
        <button
          ref={button}
          type="button"
          className={isFilled ? styles.picture : styles.empty}
          aria-label={isFilled ? filledLabel : label}
          aria-disabled={isBusy || undefined}
          disabled={!isFilled && !onAdd}
          onClick={press}
        >
          {children ?? (
            <>
              <span className={styles.outline} aria-hidden="true" />
              {isBusy && <Loader />}
              {onAdd && !isBusy && (
                <span className={styles.camera}>
                  <Icon name="camera" />
                </span>
              )}
            </>
          )}
        </button>
        {isFilled && onRemove && (
          <span className={styles.remove}>
            <IconButton icon="close" size={18} label={`${t('label_delete')}: ${label}`} onPress={remove} />
          </span>
        )}
        <SpokenText role="status">{isFilled && wasEmpty && filledLabel}</SpokenText>
      </div>
    </div>
  );
}
