import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { Icon } from '../icons/Icon';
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

/** Slot for the picture of a document, in its shape. An empty slot is one large button. */
export function FileSlot({ label, isLabelShown, shape, onAdd, isBusy, children, onOpen, onRemove }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.slot} data-shape={shape}>
      {isLabelShown && (
        <p className={styles.label}>
          <span>{label}</span>
          {children && <Icon name="checkCircleFilled" size={18} />}
        </p>
      )}
      {children ? (
        <div className={styles.frame}>
          <button type="button" className={styles.picture} aria-label={label} onClick={onOpen}>
            {children}
          </button>
          {onRemove && (
            <span className={styles.remove}>
              <IconButton icon="close" size={18} label={`${t('label_delete')}: ${label}`} onPress={onRemove} />
            </span>
          )}
        </div>
      ) : (
        <button type="button" className={styles.empty} aria-label={label} disabled={!onAdd || isBusy} onClick={onAdd}>
          <span className={styles.outline} aria-hidden="true" />
          {isBusy && <Loader />}
          {onAdd && !isBusy && (
            <span className={styles.camera}>
              <Icon name="camera" />
            </span>
          )}
        </button>
      )}
    </div>
  );
}
