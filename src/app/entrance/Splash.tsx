import { useLayoutEffect } from 'react';
import { splash } from './splash';

/** The animated logo, shown while the app opens. */
export function Splash() {
  useLayoutEffect(splash.show, []);
  return null;
}
