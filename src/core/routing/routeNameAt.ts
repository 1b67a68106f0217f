import { keysOf } from '../keysOf';
import { type RouteName, routes } from './routes';

const patterns = keysOf(routes).map((name): [RouteName, RegExp] => [
  name,
  new RegExp(`^${routes[name].template.replace(/:\w+/g, '[^/]+')}$`),
]);

/** The page with this path; undefined for unknown ones. */
export const routeNameAt = (path: string): RouteName | undefined => patterns.find(([, pattern]) => pattern.test(path))?.[0];
