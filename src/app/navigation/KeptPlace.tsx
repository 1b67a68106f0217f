import { type ReactNode, useLayoutEffect } from 'react';
import { busy } from '../../design/page/busy';
import type { AppNavigation } from './appNavigation';
import { presentPlace, returnTo } from './place';

interface Props {
  readonly navigation: AppNavigation;
  /** Of the page. */
  readonly href: string;
  readonly children: ReactNode;
}

/** Restores the scroll position and focus of a page when the user returns to it. */
export function KeptPlace({ navigation, href, children }: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page may go on with another account
  useLayoutEffect(() => {
    const { pathname } = navigation.history.location;
    const { places } = navigation;
    const place = navigation.isOpened ? undefined : places.get(pathname);
    const stop = place && returnTo(place);
    let pressed: Element | undefined;
    const press = ({ target }: MouseEvent): void => {
      pressed = target instanceof Element ? target : undefined;
    };
    addEventListener('click', press, { capture: true });
    return () => {
      stop?.();
      removeEventListener('click', press, { capture: true });
      places.set(pathname, presentPlace(pressed));
      busy.leavePage();
    };
  }, [navigation, href]);
  return children;
}
