import { runInNewContext } from 'node:vm';
import { expect, it, vi } from 'vitest';
import { compileServiceWorker } from '../../scripts/serviceWorker';

const code = await compileServiceWorker(['/', '/assets/own.js'], 'test');

const pageWith = (...files: readonly string[]): Response =>
  new Response(files.map((file) => `<script src="${file}"></script>`).join(), { headers: { 'Content-Type': 'text/html' } });

/** What the service worker answers to a request, with an empty cache, and what it does afterwards. */
async function answerTo(request: object, answer: Response, put: () => Promise<void>) {
  const listeners = new Map<string, (event: object) => void>();
  const cache = { match: async () => undefined, put };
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
    request: { method: 'GET', ...request },
    respondWith: (response: Promise<Response>) => given.push(response),
    waitUntil: (work: Promise<unknown>) => later.push(work),
  });
  return { given: await given[0], later };
}

it.each([
  ['/static-content/symbols/eu.svg', new Response('ok'), 1],
  ['/assets/chart.js', new Response('ok'), 1],
  ['/assets/missing.js', pageWith(), 0],
])('answers the request for %s also if it cannot be cached', async (path, answer, stored) => {
  const request = { url: `https://app.test${path}`, destination: path.endsWith('svg') ? 'image' : 'script' };
  const { given, later } = await answerTo(request, answer, () => Promise.reject(new DOMException('No space', 'QuotaExceededError')));
  expect(given).toBe(answer);
  await expect(Promise.all(later)).resolves.toHaveLength(stored);
});

it.each([
  [['/assets/own.js'], 1],
  [['/assets/own.js', '/assets/newer.js'], 0],
  [[], 0],
])('keeps the page with its present headers for the next start if it is of the same version: %j', async (files, stored) => {
  const put = vi.fn(async () => {});
  const { later } = await answerTo({ url: 'https://app.test/1001/markets', mode: 'navigate' }, pageWith(...files), put);
  await Promise.all(later);
  expect(put).toHaveBeenCalledTimes(stored);
});
