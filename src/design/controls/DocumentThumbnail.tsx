import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/useTexts';
import styles from './DocumentThumbnail.module.css';
import { IconButton } from './IconButton';

interface Props {
  /** What the picture shows, for screen readers. */
  readonly label: string;
  readonly width: number;
  readonly height: number;
  /** Without it the picture stays. */
  readonly onRemove?: (() => unknown) | undefined;
  /** The picture itself. */
  readonly children: ReactNode;
}

/** A picture of a document that was chosen and can be taken back. */
export function DocumentThumbnail({ label, width, height, onRemove, children }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.frame}>
      <div className={styles.picture} style={{ inlineSize: width, blockSize: height }}>
        {children}
      </div>
      {onRemove && (
        <span className={styles.remove}>
          <IconButton
            icon="close"
            size={18}
            tone="tinted"
            label={`${t('bank_card_dialog_alert_delete_button')}: ${label}`}
            onPress={onRemove}
          />
        </span>
      )}
    </div>
  );
}
