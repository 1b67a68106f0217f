import type { Routes } from '../http/routes';
import type { Hubs } from '../hub/hubs';
import type { World } from '../world';
import { clientSwitches } from './clientSwitches';
import { faultSwitches } from './faultSwitches';
import { marketSwitches } from './marketSwitches';
import { overviewRoutes } from './overviewRoutes';

/** The API that controls the sandbox. */
export function switchRoutes(routes: Routes, world: World, hubs: () => Hubs): void {
  overviewRoutes(routes, world, hubs);
  clientSwitches(routes, world);
  marketSwitches(routes, world);
  faultSwitches(routes, world, hubs);
}
