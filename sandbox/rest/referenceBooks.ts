import { countries } from '../clients/countries';
import type { Routes } from '../http/routes';

export function referenceBookRoutes(routes: Routes): void {
  routes.device('GET', '/api/reference-books/v1/countries', () => countries);

  routes.device('GET', '/api/geolocation/v1/geolocation/current', ({ reply }) => {
    reply.type('application/json');
    return '"GBR"';
  });
}
