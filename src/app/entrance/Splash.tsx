import { useLayoutEffect } from 'react';
import { createPortal } from 'react-dom';
import { useIsLate } from '../../core/state/useIsLate';
import { useTexts } from '../../l10n/useTexts';
import { splash } from './splash';

/** The animated logo, shown while the app opens. After some seconds it says what the app waits for. */
export function Splash() {
  const { t } = useTexts();
  const isLate = useIsLate();
  const place = document.getElementById('splash');
  useLayoutEffect(splash.show, []);
  return isLate && place && createPortal(<p role="status">{t('socket_connecting')}</p>, place);
}
