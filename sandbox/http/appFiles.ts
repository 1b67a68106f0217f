import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { extname, resolve, sep } from 'node:path';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import brokerPaths from '../../assets/config/brokerPaths.json';
import { touchSensorPath } from '../console/touchSensor';
import { bestEncoding, type Encoding, pack } from './compression';
import { Failure } from './failure';
import { appHeaders } from './pageHeaders';

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
};
/** Formats that are already compressed. */
const dense = new Set(['.png', '.jpg', '.webp', '.woff2', '.mp3']);
/** Files with a content hash in their name never change. */
const lasting = /^\/assets\/[^/]+-[\w-]{8}\.\w+$/;

/** The app has no pages below these paths: unknown ones return 404 instead of the app. */
const brokerPath = new RegExp(`^/(${brokerPaths.join('|')})/`);

interface AppFile {
  readonly changed: number;
  readonly etag: string;
  readonly packed: Map<Encoding, Promise<Buffer>>;
}

/** Must run before the app's own script. */
const withTouchSensor = (page: string): Buffer =>
  Buffer.from(page.replace('</head>', `<script src="${touchSensorPath}" async></script></head>`));

/** Serves the built app. Compresses each file once unless the build did; paths without a file return the app's page. */
export function serveApp(server: FastifyInstance, folder: string, services: readonly string[]): void {
  const root = resolve(folder);
  const pageHeaders = appHeaders(services);
  const files = new Map<string, AppFile>();

  const open = async (path: string): Promise<AppFile | undefined> => {
    const name = resolve(root, `.${path}`);
    if (!name.startsWith(root + sep)) return undefined;
    const found = await stat(name).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    const known = files.get(path);
    if (known?.changed === found.mtimeMs) return known;
    const isPage = path === '/index.html';
    const content = isPage ? withTouchSensor(await readFile(name, 'utf8')) : await readFile(name);
    const etag = `"${createHash('sha256').update(content).digest('base64url').slice(0, 22)}"`;
    const file: AppFile = { changed: found.mtimeMs, etag, packed: new Map([['identity', Promise.resolve(content)]]) };
    const packed = isPage ? undefined : await readFile(`${name}.br`).catch(() => undefined);
    if (packed) file.packed.set('br', Promise.resolve(packed));
    files.set(path, file);
    return file;
  };

  server.get('/*', async (request, reply) => {
    const asked = pathOf(request);
    if (brokerPath.test(asked)) return reply.callNotFound();
    const isPage = types[extname(asked)] === undefined;
    const path = isPage ? '/index.html' : asked;
    const file = await open(path);
    if (!file) throw new Failure(404);
    const extension = extname(path);
    const encoding = dense.has(extension) ? 'identity' : bestEncoding(request.headers['accept-encoding']);
    const etag = encoding === 'identity' ? file.etag : `${file.etag.slice(0, -1)}-${encoding}"`;
    reply.headers({
      'cache-control': lasting.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
      etag,
      vary: 'accept-encoding',
      ...(extension === '.html' ? pageHeaders : { 'x-content-type-options': 'nosniff' }),
    });
    if (request.headers['if-none-match'] === etag) return reply.code(304).send();
    reply.type(types[extension] ?? 'application/octet-stream');
    if (encoding !== 'identity') reply.header('content-encoding', encoding);
    return reply.send(await packedAs(file, encoding));
  });
}

async function packedAs(file: AppFile, encoding: Encoding): Promise<Buffer> {
  const known = file.packed.get(encoding);
  if (known) return known;
  const made = Promise.resolve(file.packed.get('identity')).then((content) => pack(content ?? Buffer.alloc(0), encoding, 9));
  file.packed.set(encoding, made);
  return made;
}

function pathOf(request: FastifyRequest): string {
  try {
    return decodeURIComponent(request.url.split('?')[0] ?? '/');
  } catch {
    throw new Failure(400);
  }
}
