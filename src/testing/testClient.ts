import { BehaviorSubject, filter, skip } from 'rxjs';
import { vi } from 'vitest';
import type { ApiDescriptor } from '../backend/http/apiModel';
import { createTransport } from '../backend/http/createTransport';
import { Endpoints } from '../backend/http/endpoints';
import { HttpClient } from '../backend/http/httpClient';
import type { TokenProvider } from '../backend/http/tokenProvider';
import { brokerReturns } from '../core/async/wakeUps';
import { keptLog } from './keptLog';

type Answer = (url: string, init: RequestInit & { readonly headers: Headers }) => Response | Promise<Response>;

const area = (path: string): ApiDescriptor => ({ base: '/api', version: 'v1', path, properties: {} });

export const json = (body: unknown, init: ResponseInit = {}): Response => new Response(JSON.stringify(body), init);

/** An HTTP client whose broker is a function. */
export function testClient(answer: Answer, tokens: Partial<TokenProvider> = {}) {
  const { log, entries } = keptLog();
  const fetched = vi.fn(async (url: string, init: RequestInit & { readonly headers: Headers }) => answer(url, init));
  const isOnline$ = new BehaviorSubject(true);
  isOnline$.pipe(skip(1), filter(Boolean)).subscribe(() => brokerReturns.next());
  const connectivity = { isOnline$, check: vi.fn(async () => isOnline$.value) };
  const descriptors = [
    'auth',
    'personal',
    'payments',
    'news',
    'notifications',
    'settings',
    'leads',
    'navigation',
    'trading-accounts',
    'sumsub',
    'data',
  ];
  const model = { domains: new Map(), descriptors: new Map(descriptors.map((name) => [name, area(`/${name}`)])) };
  const client = new HttpClient({
    endpoints: new Endpoints(model, { found: new Map(), ready: Promise.resolve(), lookAgain: async () => undefined }, log),
    connectivity,
    tokenProvider: () => ({ userToken: async () => 'user-1', deviceToken: async () => 'device-1', expire: () => undefined, ...tokens }),
    language: () => 'es-MX',
    transport: createTransport(fetched as unknown as typeof fetch),
    log,
  });
  return { client, fetched, connectivity, log, entries };
}
