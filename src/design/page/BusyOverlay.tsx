import { useEffect, useRef } from 'react';
import { useValue } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { Loader } from '../controls/Loader';
import styles from './BusyOverlay.module.css';
import { busy } from './busy';

/** Covers its frame and takes every press while something must not be disturbed. */
export function BusyOverlay({ isOpen = true }: { readonly isOpen?: boolean | undefined }) {
  return isOpen ? (
    <div className={styles.overlay}>
      <Loader />
    </div>
  ) : null;
}

/** Stands once in the root: the layer over the whole app, open dialogs included. */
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
