import { isIP } from 'node:net';
import { hostname } from 'node:os';
import type { FastifyInstance } from 'fastify';
import { Failure } from './failure';

/** Sandboxed frames have an opaque origin and send `Origin: null` with their forms, and so do pages without a referrer. */
const withForms = /^\/(pay|portal|site|outside\/(chat|pay))\//;

function nameIn(host: string): string {
  return URL.canParse(`http://${host}`) ? new URL(`http://${host}`).hostname.replace(/^\[|\]$/g, '') : '';
}

/**
 * Accepts requests of the app, the console and programs only. Blocks other sites open in the same browser, including DNS
 * rebinding.
 */
export function guardDoor(server: FastifyInstance, hosts: readonly string[], isApp: (origin: string) => boolean = () => false): void {
  const own = [hostname(), `${hostname()}.local`, ...hosts].map((name) => name.toLowerCase());
  const isKnown = (name: string): boolean => isIP(name) !== 0 || /(^|\.)localhost$/.test(name) || own.includes(name);

  server.addHook('onRequest', async ({ headers, routeOptions }) => {
    const { url = '' } = routeOptions;
    // Not the forwarded host, which scripts of other sites could invent.
    const { host = '', origin, 'content-type': type } = headers;
    const name = nameIn(host);
    if (!isKnown(name)) throw new Failure(421, `The host name ${name} is not known here. SANDBOX_NAMES may name it.`);
    const isOwn = origin === undefined || isApp(origin) || (URL.canParse(origin) ? new URL(origin).host === host : withForms.test(url));
    if (!isOwn) throw new Failure(403, 'Other pages may not call this.');
    if (url.startsWith('/sandbox/') && type !== undefined && !/^application\/json\b/i.test(type)) throw new Failure(415, 'Send JSON.');
  });
}
