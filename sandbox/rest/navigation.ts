import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import type { World } from '../world';

const sites = new Map([
  ['customer-portal-qrv', 'portal'],
  ['site-qrv-content', 'site'],
  ['customer-portal-vorlen', 'portal'],
  ['site-vorlen-content', 'site'],
]);

export function navigationRoutes(routes: Routes, { clientOf, tickets }: World): void {
  routes.device('GET', '/api/navigation/v1/targets/link', ({ origin }) => ({ url: `${origin}/portal/trading/` }));

  routes.device('GET', '/api/navigation/v1/targets/link/:target', (call) => {
    const site = sites.get(call.parameter('target'));
    if (!site) throw new Failure(404);
    const path = call.query.maybe('__replace_path', call.query.text) ?? '';
    const url = new URL(`${call.origin}/${site}/${path.replace(/^\/+/, '')}`);
    const client = clientOf(call.token);
    if (client && /^\/portal\/personal-info(\/|$)/.test(url.pathname))
      url.searchParams.set('ticket', tickets.give(client.id, url.pathname));
    return { url: url.href };
  });
}
