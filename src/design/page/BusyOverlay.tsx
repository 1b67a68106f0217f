import { useEffect, useRef } from 'react';
import { useValue } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { LateNote } from '../controls/LateNote';
import { Loader } from '../controls/Loader';
import styles from './BusyOverlay.module.css';
import { busy } from './busy';

/** Covers its frame and blocks input while work is running. */
export function BusyOverlay({ isOpen = true }: { readonly isOpen?: boolean | undefined }) {
  return isOpen ? (
    <div className={styles.overlay}>
      <Loader />
      <LateNote />
    </div>
  ) : null;
}

/** Rendered once, in the root: covers the whole app, including open dialogs. */
export function BusyHost() {
  const isOpen = useValue(busy.layers).app > 0;
  const { t } = useTexts();
  const dialog = useRef<HTMLDialogElement>(null);
  useEffect(() => {
    if (isOpen) dialog.current?.showModal();
    else dialog.current?.close();
  }, [isOpen]);
  return (
    <dialog
      ref={dialog}
      className={styles.host}
      aria-label={t('label_loading')}
      onCancel={(event) => event.preventDefault()}
      onClose={() => isOpen && dialog.current?.showModal()}
    >
      <BusyOverlay isOpen={isOpen} />
    </dialog>
  );
}
