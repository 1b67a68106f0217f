/*
 * Builds a question from a Sheet with its buttons in the footer. It keeps no state: confirming
 * only calls onConfirm, and the caller answers through isBusy and isOpen.
 */
import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { Button } from '../controls/Button';
import { Sheet } from './Sheet';
import { SheetButtons } from './SheetButtons';

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly onConfirm: () => unknown;
  readonly title?: string | undefined;
  readonly label?: string | undefined;
  readonly confirmText?: string | undefined;
  readonly isDanger?: boolean | undefined;
  /**
   * Marks the confirm button as busy and disables cancel at the same time.
   */
  readonly isBusy?: boolean | undefined;
  readonly isConfirmDisabled?: boolean | undefined;
  /**
   * False removes only the cancel button; the sheet itself still receives onClose.
   */
  readonly hasCancel?: boolean | undefined;
  readonly children?: ReactNode;
}

/** Asks for confirmation. The caller closes it, so that it can show progress. */
export function ConfirmSheet({
  isOpen,
  onClose,
  onConfirm,
  title,
  label,
  confirmText,
  isDanger,
  isBusy,
  isConfirmDisabled,
  hasCancel = true,
  children,
}: Props) {
  const { t } = useTexts();
  // Serves twice: as the text of the button and, without a label, as the name of the sheet. An
  // empty confirmText is kept, since ?? replaces only null and undefined.
  const confirm = confirmText ?? t('button_title_confirm');
  return (
    <Sheet
      isOpen={isOpen}
      onClose={onClose}
      title={title}
      label={label ?? confirm}
      footer={
        // Closing the sheet would not cancel a running action.
        <SheetButtons onCancel={hasCancel ? onClose : undefined} isCancelDisabled={isBusy}>
          <Button variant={isDanger ? 'danger' : 'filled'} isBusy={isBusy} isDisabled={isConfirmDisabled} onPress={onConfirm}>
            {confirm}
          </Button>
        </SheetButtons>
      }
    >
      {children}
    </Sheet>
  );
}
