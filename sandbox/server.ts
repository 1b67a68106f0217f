import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import fastify, { type FastifyInstance } from 'fastify';
import { changedRecords } from './changedRecords';
import { type Clock, systemClock } from './clock';
import { switchRoutes } from './console/switches';
import { touchSensorRoutes } from './console/touchSensor';
import { serveApp } from './http/appFiles';
import { readBodies } from './http/bodies';
import { compressAnswers } from './http/compression';
import { allowCrossOrigin, isLocalPage } from './http/crossOrigin';
import { guardDoor } from './http/door';
import { answerFailures } from './http/errorAnswers';
import { attachHttpFaults } from './http/httpFaults';
import { Routes } from './http/routes';
import { attachHubs, type Hubs } from './hub/hubs';
import type { Broker } from './otherBroker';
import { identityRoutes } from './outside/identity';
import { pushRoutes } from './outside/pushRoutes';
import { serviceRoutes } from './outside/services';
import type { SendWebPush } from './outside/webPush';
import { authRoutes } from './rest/auth';
import { documentRoutes } from './rest/documents';
import { interestRoutes } from './rest/interest';
import { leadRoutes } from './rest/leads';
import { navigationRoutes } from './rest/navigation';
import { newsRoutes } from './rest/news';
import { notificationRoutes } from './rest/notifications';
import { pageRoutes } from './rest/pages';
import { paymentRoutes } from './rest/payments';
import { personalRoutes } from './rest/personal';
import { referenceBookRoutes } from './rest/referenceBooks';
import { registrationRoutes } from './rest/registration';
import { settingsRoutes } from './rest/settings';
import { staticContentRoutes } from './rest/staticContent';
import { symbolRoutes } from './rest/symbols';
import { tradingAccountRoutes } from './rest/tradingAccounts';
import type { SandboxSettings } from './settings';
import { StateFile } from './stateFile';
import { World } from './world';

interface SandboxOptions {
  /** 0 = any free one. */
  readonly port?: number;
  readonly host?: string;
  /** Folder of the built app. */
  readonly app?: string | undefined;
  /** Accepted host names besides IP addresses, `localhost` and the machine's own name. */
  readonly names?: readonly string[];
  /** Origins of the external services configured in the served app. */
  readonly services?: readonly string[];
  /** File that keeps the state across restarts. */
  readonly state?: string | undefined;
  readonly settings?: Partial<SandboxSettings>;
  readonly clock?: Clock;
  /** Plays another broker, whose hosts are not the app's. */
  readonly broker?: Broker | undefined;
  /** Sends messages to closed apps. Without it they are only listed in the console. */
  readonly sendWebPush?: SendWebPush | undefined;
}

interface RunningSandbox {
  readonly url: string;
  readonly port: number;
  close(): Promise<void>;
}

const saveEvery = 5000;
const lookEvery = 200;

export async function startSandbox(options: SandboxOptions = {}): Promise<RunningSandbox> {
  const { port = 0, host = '127.0.0.1', state, settings, clock = systemClock, broker, sendWebPush } = options;
  const world = new World({ seed: 1, alwaysOpen: true, speed: 1, ...settings }, clock, broker, sendWebPush);
  const file = state === undefined ? undefined : new StateFile(world, state);
  file?.load();
  // Fails at the start if the file is not writable, not when there is data to lose.
  file?.save();

  const server = createServer(world, () => hubs, options);
  const hubs = attachHubs(server.server, {
    market: world.market,
    faults: world.faults,
    checkToken: world.sessions.check,
    sessionOf: (token) => world.sessions.owner(token),
    depositChecks: world.inspections,
    clientName: (clientId) => world.clients.nameOf(clientId),
    log: (entry) => world.log.add(entry),
    clock,
  });
  await server.listen({ port, host });
  await world.paymentService.listen(server, host);
  world.market.start();
  const save = (): void => {
    try {
      file?.save();
    } catch (error) {
      // Keep running when the disk is full: the next save may succeed.
      console.error('The state cannot be kept.', error);
    }
  };
  const timers = [setInterval(world.catchUp, lookEvery), setInterval(save, saveEvery)];
  const address = server.server.address() as AddressInfo;

  return {
    url: `http://${host}:${address.port}`,
    port: address.port,
    async close() {
      for (const timer of timers) clearInterval(timer);
      world.market.stop();
      hubs.close();
      world.pushes.close();
      world.paymentService.close();
      await server.close();
      save();
    },
  };
}

function createServer(world: World, hubs: () => Hubs, { app, host, names = [], services = [], broker }: SandboxOptions): FastifyInstance {
  const server = fastify({
    forceCloseConnections: true,
    // Links and pictures need the address that the browser uses. In web workspaces only the proxy knows it.
    trustProxy: true,
    // The second set of URLs equals the first, with a slower ping.
    rewriteUrl: ({ url = '/' }) => url.replace(/^\/(api|static-content)-b(?=\/)/, '/$1'),
  });
  readBodies(server);
  answerFailures(server);
  guardDoor(server, host === undefined ? names : [host, ...names], broker && isLocalPage);
  if (broker) {
    allowCrossOrigin(server);
    server.addHook('preSerialization', async ({ url }, _reply, body) => (url.startsWith('/api/') ? broker.answer(body) : body));
  }
  server.addHook('preSerialization', async ({ url }, _reply, body) =>
    url.startsWith('/api/') ? changedRecords(body, world.faults) : body,
  );

  server.addHook('onRequest', async () => world.catchUp());
  server.addHook('onSend', async (_request, reply) => {
    if (!reply.hasHeader('cache-control')) reply.header('cache-control', 'no-store');
  });
  server.addHook('onResponse', async (request, reply) => {
    world.catchUp();
    if (/^\/(api|outside|pay|portal|site|websdk\/checks)\//.test(request.url)) {
      const body = request.body instanceof FormData ? [...request.body.keys()] : request.body;
      world.log.add({ method: request.method, path: request.originalUrl, status: reply.statusCode, body });
    }
  });
  attachHttpFaults(server, world);
  compressAnswers(server);

  const routes = new Routes(server, world);
  for (const area of ['api', 'static-content']) {
    routes.open('GET', `/${area}/ping`, async ({ request, reply }) => {
      if (request.originalUrl.startsWith(`/${area}-b/`)) await wait(200);
      reply.type('text/plain');
      return 'pong';
    });
  }
  for (const hub of ['/api/trading/:serverId/v1/trade', '/api/symbols/:serverId/v1/symbols/settings', '/api/payments/v1/deposit-stream']) {
    routes.open('POST', `${hub}/negotiate`, ({ request, reply }) => {
      const { status, body } = hubs().negotiate(request.url.split('?')[0] ?? '', request.headers);
      reply.code(status);
      return body;
    });
  }
  referenceBookRoutes(routes);
  for (const add of [
    authRoutes,
    personalRoutes,
    registrationRoutes,
    documentRoutes,
    leadRoutes,
    settingsRoutes,
    navigationRoutes,
    tradingAccountRoutes,
    symbolRoutes,
    paymentRoutes,
    notificationRoutes,
    newsRoutes,
    interestRoutes,
    staticContentRoutes,
    pageRoutes,
    serviceRoutes,
    identityRoutes,
    pushRoutes,
    touchSensorRoutes,
  ]) {
    add(routes, world);
  }
  switchRoutes(routes, world, hubs);
  if (app !== undefined) serveApp(server, app, services);
  return server;
}
