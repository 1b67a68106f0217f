import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isShallow } from '../readJson';

/** Two pictures of the greatest size and what is around them. */
const mostUploaded = 25 * 1024 * 1024;

/** Bodies the sandbox reads: JSON, plain forms and uploads. */
export function readBodies(server: FastifyInstance): void {
  // A page of any other origin may send plain text without asking.
  server.removeContentTypeParser('text/plain');
  const parseJson = server.getDefaultJsonParser('error', 'error');
  server.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    // Calls without a body may still name its type.
    if (body === '') done(null, undefined);
    else
      parseJson(request, String(body), (error, value) => {
        if (error || isShallow(value)) done(error, value);
        else done(Object.assign(new Error('The JSON is nested too deeply.'), { statusCode: 400 }));
      });
  });
  server.addContentTypeParser(
    'application/x-www-form-urlencoded',
    { parseAs: 'string' },
    async (_request: unknown, body: string | Buffer) => Object.fromEntries(new URLSearchParams(String(body))),
  );
  server.addContentTypeParser(
    'multipart/form-data',
    { parseAs: 'buffer', bodyLimit: mostUploaded },
    async (request: FastifyRequest, body: Buffer) => {
      const headers = { 'content-type': request.headers['content-type'] ?? '' };
      try {
        return await new Response(new Uint8Array(body), { headers }).formData();
      } catch {
        throw Object.assign(new Error('The form cannot be read.'), { statusCode: 400 });
      }
    },
  );
}
