import { Failure } from '../rest/failure';
import type { Routes } from '../rest/routes';
import type { World } from '../world';

const newerTexts = new Map([['en', { home_navigation_markets: 'Trading', interest_banner_header: 'Earn Up to {value}% Interest' }]]);
const kept = 5000;

/** Stand-ins for texts over the air, product analytics and error reports. */
export function serviceRoutes(routes: Routes, world: World): void {
  routes.open('GET', '/outside/texts/:locale', (call) => {
    const texts = newerTexts.get(call.parameter('locale'));
    if (!texts) throw new Failure(404);
    return texts;
  });

  routes.open('GET', '/outside/analytics/events', () => ({ events: world.received.events }));

  routes.open('POST', '/outside/analytics/events', ({ body }) => {
    world.received.events = [...world.received.events, ...body.records('events')].slice(-kept);
  });

  routes.open('POST', '/outside/analytics/identity', ({ body, request }) => {
    body.text('userId');
    body.record('traits');
    world.received.identities = [...world.received.identities, request.body as object].slice(-kept);
  });

  routes.open('GET', '/outside/analytics/attribution', () => ({}));

  routes.open('POST', '/outside/errors', ({ body, request }) => {
    for (const name of ['errorId', 'time', 'message']) body.text(name);
    world.received.errors = [...world.received.errors, request.body as object].slice(-kept);
  });
}
