import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bearerToken } from '../clients/sessions';
import type { Fault } from '../faults';
import type { World } from '../world';
import { Failure } from './failure';

/** Applies requested faults before the request reaches its handler. The console's own API never fails. */
export function attachHttpFaults(server: FastifyInstance, { faults, clientOf }: World): void {
  const unheard = new WeakSet<FastifyRequest>();
  const gateways = new WeakMap<FastifyRequest, Fault>();
  server.addHook('onSend', async (request) => {
    if (!unheard.has(request)) return;
    // Browsers resend a request when the connection closes before the response begins, so the headers are sent first.
    const { socket } = request.raw;
    socket.write('HTTP/1.1 200 OK\r\nContent-Type: application/json\r\nContent-Length: 1000\r\n\r\n{', () => socket.destroy());
  });

  // A gateway gives up and sends its own answer: an error page, or `body` as JSON. The broker may still run the call later.
  server.addHook('preHandler', async (request, reply) => {
    const gateway = gateways.get(request);
    if (!gateway) return;
    const { method, url, headers, body } = request;
    const runLate = (): void =>
      void server.inject({ method: method as 'POST', url, headers, payload: JSON.stringify(body) }).catch(() => undefined);
    if (gateway.ms !== undefined) setTimeout(runLate, Number(gateway.ms)).unref();
    reply.code(Number(gateway.status));
    if (gateway.body !== undefined) return reply.type('application/json').send(gateway.body);
    return reply.type('text/html').send('<h1>The server did not answer in time.</h1>');
  });

  server.addHook('onRequest', async (request, reply) => {
    const path = request.url.split('?')[0] ?? '';
    if (path.startsWith('/sandbox/')) return;
    const clientId = clientOf(bearerToken(request.headers.authorization))?.id;
    const fits = (fault: Fault): boolean =>
      fault.kind.startsWith('http-') &&
      (fault.method === undefined || fault.method === request.method) &&
      path.includes(String(fault.path)) &&
      (fault.clientId === undefined || fault.clientId === clientId);
    const newest = faults.list().find(fits);
    if (!newest) return;
    faults.take(newest.kind, (fault) => fault === newest);

    switch (newest.kind) {
      case 'http-delay':
        await wait(Number(newest.ms));
        return;
      case 'http-hang':
        reply.hijack();
        return;
      case 'http-cut':
        reply.hijack();
        request.raw.destroy();
        return;
      case 'http-lost-reply':
        unheard.add(request);
        return;
      case 'http-gateway':
        gateways.set(request, newest);
        return;
      case 'http-body':
        reply.type('application/json').send(newest.body);
        return reply;
      default:
        throw typeof newest.field === 'string' && typeof newest.code === 'string'
          ? Failure.field(newest.field, newest.code)
          : new Failure(Number(newest.status));
    }
  });
}
