import type { FastifyInstance } from 'fastify';

/** Pages of this machine, under any of its local names. */
export const isLocalPage = (origin: string): boolean => /^http:\/\/(127\.0\.0\.1|([\w-]+\.)*localhost)(:\d+)?$/.test(origin);

/** Lets an app call that is served from another host, with the headers of docs/broker.md. */
export function allowCrossOrigin(server: FastifyInstance): void {
  server.addHook('onRequest', async ({ method, headers: { origin } }, reply) => {
    if (origin === undefined || !isLocalPage(origin)) return undefined;
    reply.headers({
      'access-control-allow-origin': origin,
      'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
      'access-control-allow-headers':
        'Authorization, Content-Type, Accept-Language, appVersion, buildVersion, X-Tenant-Name, X-Request-ID, Request-ID, X-Requested-With, X-SignalR-User-Agent',
      'access-control-expose-headers': 'Date, Age',
      vary: 'Origin',
    });
    return method === 'OPTIONS' ? reply.code(204).send() : undefined;
  });
}
