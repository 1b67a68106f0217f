import type { Routes } from '../http/routes';
import type { Hubs } from '../hub/hubs';
import type { World } from '../world';
import { readFault } from './faultForm';
import { missing } from './missing';

/** Drops connections and makes calls fail. */
export function faultSwitches(routes: Routes, { faults }: World, hubs: () => Hubs): void {
  routes.open('POST', '/sandbox/hub/drop', ({ body }) => {
    const which = { accountId: body.maybe('accountId', body.text), hub: body.maybe('hub', body.text) };
    hubs().drop(Object.fromEntries(Object.entries(which).filter(([, value]) => value !== undefined)));
  });

  routes.open('POST', '/sandbox/faults', ({ request, reply }) => {
    const fault = faults.add(readFault(request.body));
    reply.code(201);
    return fault;
  });
  routes.open('GET', '/sandbox/faults', () => faults.list());
  routes.open('DELETE', '/sandbox/faults', () => faults.clear());
  routes.open('DELETE', '/sandbox/faults/:id', (call) => {
    if (!faults.remove(call.parameter('id'))) missing('fault');
  });
}
