import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { Button } from '../controls/Button';
import styles from './SheetButtons.module.css';

interface Props {
  /** Without it there is only the main action. */
  readonly onCancel?: (() => unknown) | undefined;
  readonly isCancelDisabled?: boolean | undefined;
  /** The main action. */
  readonly children: ReactNode;
}

/** The buttons of a sheet: the main action, and below it a quiet cancel button. On a phone on its side they are in one row. */
export function SheetButtons({ onCancel, isCancelDisabled, children }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.buttons}>
      {children}
      {onCancel && (
        <Button variant="quiet" isDisabled={isCancelDisabled} onPress={onCancel}>
          {t('button_title_cancel')}
        </Button>
      )}
    </div>
  );
}
