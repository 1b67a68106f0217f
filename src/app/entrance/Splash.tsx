import { useLayoutEffect } from 'react';
import { splash } from './splash';

/** The brand's mark drawing itself: shown while the app opens. */
export function Splash() {
  useLayoutEffect(splash.show, []);
  return null;
}
