import { useState } from 'react';
import { createPortal } from 'react-dom';
import { useValue } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { openModals } from '../openModals';
import { Announcement } from '../text/Announcement';

/** Asks for patience if a button is still busy after a moment. Outside the button, because screen readers announce nothing in one. */
export function BusyNote() {
  const { t } = useTexts();
  const [wait] = useState(() => ({}));
  const dialog = useValue(openModals).at(-1);
  return createPortal(
    <Announcement message={wait} role="status">
      {t('label_please_wait')}
    </Announcement>,
    dialog ?? document.body,
  );
}
