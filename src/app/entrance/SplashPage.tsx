import { useEffect } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Splash } from './Splash';

/** How long the mark stands, counted from the moment the app was opened: loading goes on behind it. */
const shownFor = 2000;

export function SplashPage() {
  const navigation = useService(NavigationKey);
  useEffect(() => {
    const timer = setTimeout(() => navigation.reset(routes.preload.location()), Math.max(0, shownFor - performance.now()));
    return () => clearTimeout(timer);
  }, [navigation]);
  return <Splash />;
}
