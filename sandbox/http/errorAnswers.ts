import type { FastifyInstance, FastifyRequest } from 'fastify';
import { Failure } from './failure';

/** Turns every failed call into the documented error body; logs the sandbox's own errors. */
export function answerFailures(server: FastifyInstance): void {
  server.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    const failure = failureOf(error, request);
    if (failure !== error && failure.status >= 500) console.error(error);
    return reply.code(failure.status).send(failure.body);
  });
  server.setNotFoundHandler((request) => {
    throw new Failure(request.url.startsWith('/api/') ? 501 : 404);
  });
}

function failureOf(error: Error & { statusCode?: number }, { headers }: FastifyRequest): Failure {
  if (error instanceof Failure) return error;
  if (error.statusCode === 413 && headers['content-type']?.startsWith('multipart/'))
    return Failure.field('Files', 'file_max_size_restriction');
  return (error.statusCode ?? 500) < 500 ? new Failure(400, error.message) : new Failure(500);
}
