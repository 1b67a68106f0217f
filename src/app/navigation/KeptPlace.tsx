import { type ReactNode, useLayoutEffect } from 'react';
import { busy } from '../../design/page/busy';
import type { AppNavigation } from './appNavigation';
import { presentPlace, returnTo } from './place';

interface Props {
  readonly navigation: AppNavigation;
  readonly children: ReactNode;
}

/** Restores the scroll position and focus of a page when the user returns to it. */
export function KeptPlace({ navigation, children }: Props) {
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
  }, [navigation]);
  return children;
}
