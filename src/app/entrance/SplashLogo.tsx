import { useLayoutEffect } from 'react';
import { createPortal } from 'react-dom';
import { LateNote } from '../../design/controls/LateNote';
import { splash } from './splash';

/** The animated logo, shown while the app opens. After some seconds it says what the app waits for. */
export function SplashLogo() {
  const place = document.getElementById('splash');
  useLayoutEffect(splash.show, []);
  return place && createPortal(<LateNote />, place);
}
