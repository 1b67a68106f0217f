import { keysOf } from '../../core/keysOf';
import { routes } from '../../core/routing/routes';
import { pages } from './pages';

/** Whether only signed-in users may open the page. */
export function needsSignIn(location: string): boolean {
  const path = location.replace(/[?#].*/, '');
  const name = keysOf(routes).find((each) => new RegExp(`^${routes[each].template.replace(/:\w+/g, '[^/]+')}$`).test(path));
  return name !== undefined && pages[name].guards?.includes('signedIn') === true;
}
