import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import fastify, { type FastifyInstance } from 'fastify';
import { type Clock, systemClock } from './clock';
import { serviceRoutes } from './outside/services';
import { authRoutes } from './rest/auth';
import { Failure } from './rest/failure';
import { attachHttpFaults } from './rest/httpFaults';
import { navigationRoutes } from './rest/navigation';
import { personalRoutes } from './rest/personal';
import { referenceBookRoutes } from './rest/referenceBooks';
import { Routes } from './rest/routes';
import { settingsRoutes } from './rest/settings';
import { symbolRoutes } from './rest/symbols';
import { tradingAccountRoutes } from './rest/tradingAccounts';
import type { SandboxSettings } from './settings';
import { World } from './world';

export interface SandboxOptions {
  /** 0 = any free one. */
  readonly port?: number;
  readonly host?: string;
  readonly settings?: Partial<SandboxSettings>;
  readonly clock?: Clock;
}

export interface RunningSandbox {
  readonly url: string;
  readonly port: number;
  close(): Promise<void>;
}

export async function startSandbox({
  port = 0,
  host = '127.0.0.1',
  settings,
  clock = systemClock,
}: SandboxOptions = {}): Promise<RunningSandbox> {
  const world = new World({ seed: 1, alwaysOpen: true, speed: 1, ...settings }, clock);
  const server = createServer(world);
  await server.listen({ port, host });
  const address = server.server.address() as AddressInfo;
  return {
    url: `http://${host}:${address.port}`,
    port: address.port,
    close: () => server.close(),
  };
}

function createServer(world: World): FastifyInstance {
  // The second set of addresses is the first one with a slower ping.
  const server = fastify({
    forceCloseConnections: true,
    rewriteUrl: ({ url = '/' }) => url.replace(/^\/(api|static-content)-b(?=\/)/, '/$1'),
  });
  const parseJson = server.getDefaultJsonParser('error', 'error');
  server.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    if (body === '') done(null, undefined);
    else parseJson(request, String(body), done);
  });

  server.setErrorHandler((error: Error & { statusCode?: number }, _request, reply) => {
    const status = error.statusCode ?? 500;
    const failure = error instanceof Failure ? error : new Failure(status < 500 ? 400 : 500, status < 500 ? error.message : undefined);
    if (failure.status === 500 && !(error instanceof Failure)) console.error(error);
    return reply.code(failure.status).send(failure.body);
  });
  server.setNotFoundHandler((request) => {
    throw new Failure(request.url.startsWith('/api/') ? 501 : 404);
  });
  server.addHook('onSend', async (request, reply) => {
    if (!reply.hasHeader('cache-control') && !request.url.startsWith('/static-content/')) reply.header('cache-control', 'no-store');
  });
  server.addHook('onResponse', async (request, reply) => {
    if (request.url.startsWith('/sandbox/')) return;
    world.log.add({ method: request.method, path: request.originalUrl, status: reply.statusCode, body: request.body });
  });
  attachHttpFaults(server, world);

  const routes = new Routes(server, world);
  for (const area of ['api', 'static-content']) {
    routes.open('GET', `/${area}/ping`, async ({ request, reply }) => {
      if (request.originalUrl.startsWith(`/${area}-b/`)) await wait(200);
      reply.type('text/plain');
      return 'pong';
    });
  }
  authRoutes(routes, world);
  personalRoutes(routes, world);
  referenceBookRoutes(routes);
  settingsRoutes(routes, world);
  navigationRoutes(routes, world);
  tradingAccountRoutes(routes, world);
  symbolRoutes(routes, world);
  serviceRoutes(routes, world);
  return server;
}
