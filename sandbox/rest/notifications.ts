import type { Client, Notification } from '../clients/state';
import { Failure } from '../http/failure';
import { page } from '../http/page';
import type { Routes } from '../http/routes';
import { isoTime } from '../isoTime';
import type { World } from '../world';

export function notificationRoutes(routes: Routes, { store }: World): void {
  const of = (client: Client): Notification[] => store.state.notifications.filter(({ clientId }) => clientId === client.id);

  routes.user('GET', '/api/notifications/v1/notifications/', ({ client, query }) => {
    const newest = of(client).sort((a, b) => b.date - a.date);
    const { page: numbers, result } = page(newest, query, { number: 'pageNumber', size: 'pageSize', usualSize: 20 });
    return {
      page: numbers,
      result: result.map(({ id, date, source, content, read }) => ({ id, date: isoTime(date), source, content, read })),
    };
  });

  routes.user('GET', '/api/notifications/v1/notifications/stats', ({ client }) => ({
    unread: of(client).filter(({ read }) => !read).length,
  }));

  routes.user('PATCH', '/api/notifications/v1/notifications/:id', (call) => {
    const found = of(call.client).find(({ id }) => id === call.parameter('id'));
    if (!found) throw new Failure(404);
    found.read = true;
  });
}
