import { runInNewContext } from 'node:vm';
import { expect, it } from 'vitest';
import { compileServiceWorker } from '../../scripts/serviceWorker';

const code = await compileServiceWorker([], 'test');

const page = new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } });

it.each([
  ['/static-content/symbols/eu.svg', new Response('ok'), 1],
  ['/assets/chart.js', new Response('ok'), 1],
  ['/assets/missing.js', page, 0],
])('answers the request for %s also if it cannot be cached', async (path, answer, stored) => {
  const listeners = new Map<string, (event: object) => void>();
  const cache = { match: async () => undefined, put: () => Promise.reject(new DOMException('No space', 'QuotaExceededError')) };
  runInNewContext(code, {
    URL,
    navigator: { userAgent: '' },
    self: { location: { origin: 'https://app.test' }, addEventListener: listeners.set.bind(listeners) },
    caches: { match: cache.match, open: async () => cache },
    fetch: async () => answer,
  });

  const given: Promise<Response>[] = [];
  const later: Promise<unknown>[] = [];
  listeners.get('fetch')?.({
    request: { url: `https://app.test${path}`, method: 'GET', destination: path.endsWith('svg') ? 'image' : 'script' },
    respondWith: (response: Promise<Response>) => given.push(response),
    waitUntil: (work: Promise<unknown>) => later.push(work),
  });
  expect(await given[0]).toBe(answer);
  await expect(Promise.all(later)).resolves.toHaveLength(stored);
});
