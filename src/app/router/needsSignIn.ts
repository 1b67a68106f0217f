import { routeNameAt } from '../../core/routing/routeNameAt';
import { pages } from './pages';

/** Whether only signed-in users may open the page. */
export function needsSignIn(location: string): boolean {
  const name = routeNameAt(location);
  return name !== undefined && pages[name].guards?.includes('signedIn') === true;
}
