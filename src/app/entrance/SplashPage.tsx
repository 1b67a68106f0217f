import { useEffect } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { SplashLogo } from './SplashLogo';

/** Minimum duration in milliseconds since the start of the page. Loading continues in the background. */
const shownFor = 2000;

export function SplashPage() {
  const navigation = useService(NavigationKey);
  useEffect(() => {
    const timer = setTimeout(() => navigation.reset(routes.preload.location()), Math.max(0, shownFor - performance.now()));
    return () => clearTimeout(timer);
  }, [navigation]);
  return <SplashLogo />;
}
