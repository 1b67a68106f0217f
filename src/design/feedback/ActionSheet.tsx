import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { classes } from '../classes';
import { Icon, type IconName } from '../icons/Icon';
import styles from './ActionSheet.module.css';
import { Sheet } from './Sheet';

interface SheetAction {
  readonly text: string;
  readonly icon?: IconName | undefined;
  readonly isDanger?: boolean | undefined;
  readonly onPress?: (() => unknown) | undefined;
}

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly actions: readonly SheetAction[];
  readonly title?: string | undefined;
  readonly label?: string | undefined;
  readonly hasCancel?: boolean | undefined;
  readonly children?: ReactNode;
}

/** A choice of things to do. A press closes the sheet first and then does it. */
export function ActionSheet({ isOpen, onClose, actions, title, label, hasCancel = true, children }: Props) {
  const { t } = useTexts();
  return (
    <Sheet isOpen={isOpen} onClose={onClose} title={title} label={label ?? actions[0]?.text}>
      {children && <div className={styles.text}>{children}</div>}
      <div className={styles.actions}>
        {actions.map(({ text, icon, isDanger, onPress }) => (
          <button
            key={text}
            type="button"
            className={classes(styles.action, isDanger && styles.danger)}
            onClick={() => {
              onClose();
              onPress?.();
            }}
          >
            {icon && <Icon name={icon} />}
            {text}
          </button>
        ))}
      </div>
      {hasCancel && (
        <button type="button" className={classes(styles.action, styles.cancel)} onClick={onClose}>
          {t('button_title_cancel')}
        </button>
      )}
    </Sheet>
  );
}
