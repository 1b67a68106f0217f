import { keysOf } from '../keysOf';
import { type RouteName, routes } from './routes';

const patterns = keysOf(routes).map((name): [RouteName, RegExp] => [
  name,
  new RegExp(`^${routes[name].template.replace(/:\w+/g, '[^/]+')}$`),
]);

/** The page to which a location leads; undefined for unknown ones. */
export function routeNameAt(location: string): RouteName | undefined {
  const path = location.replace(/[?#].*/, '');
  return patterns.find(([, pattern]) => pattern.test(path))?.[0];
}
