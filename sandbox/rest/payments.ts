import type { Routes } from '../http/routes';
import type { World } from '../world';
import { currencyRateRoutes } from './currencyRates';
import { depositRoutes } from './deposits';
import { movementHistoryRoutes } from './movementHistory';
import { withdrawalRoutes } from './withdrawals';

/** All routes for money movements. */
export function paymentRoutes(routes: Routes, world: World): void {
  for (const add of [currencyRateRoutes, depositRoutes, withdrawalRoutes, movementHistoryRoutes]) add(routes, world);
}
