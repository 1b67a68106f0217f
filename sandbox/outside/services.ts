import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import type { World } from '../world';

const newerTexts = new Map([['en', { home_navigation_markets: 'Trading', interest_banner_header: 'Earn Up to {value}% Interest' }]]);

/** Simulates the services for translations, product analytics and error reports. */
export function serviceRoutes(routes: Routes, { received }: World): void {
  routes.open('GET', '/outside/texts/:locale', (call) => {
    const texts = newerTexts.get(call.parameter('locale'));
    if (!texts) throw new Failure(404);
    return texts;
  });

  routes.open('GET', '/outside/analytics/events', () => ({ events: received.events }));

  routes.open('POST', '/outside/analytics/events', ({ body }) => {
    received.add('events', ...body.records('events'));
  });

  routes.open('POST', '/outside/analytics/identity', ({ body, request }) => {
    body.text('userId');
    body.record('traits');
    received.add('identities', request.body as object);
  });

  routes.open('GET', '/outside/analytics/attribution', () => ({}));

  routes.open('POST', '/outside/errors', ({ body, request }) => {
    for (const name of ['errorId', 'time', 'message']) body.text(name);
    received.add('errors', request.body as object);
  });
}
