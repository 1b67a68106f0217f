import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isShallow } from '../readJson';

/** Two pictures of the maximum size plus the multipart overhead. */
const maxUpload = 25 * 1024 * 1024;

/** Parses request bodies: JSON, forms and uploads. */
export function readBodies(server: FastifyInstance): void {
  // Other origins may send plain text without a preflight request.
  server.removeContentTypeParser('text/plain');
  const parseJson = server.getDefaultJsonParser('error', 'error');
  server.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    // Requests without a body may still have a content type.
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
    { parseAs: 'buffer', bodyLimit: maxUpload },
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
