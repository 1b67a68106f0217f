import { runInNewContext } from 'node:vm';
import { IDBFactory } from 'fake-indexeddb';
import { expect, it, vi } from 'vitest';
import { compileServiceWorker } from '../../scripts/serviceWorker';

const texts = ['en', 'es_MX', 'zh_Hans', 'zh_Hant'].map((name) => `/assets/${name}-12345678.json`);
const code = await compileServiceWorker(['/assets/own.js', ...texts], 'test');

const pageWith = (...files: readonly string[]): Response =>
  new Response(files.map((file) => `<script src="${file}"></script>`).join(), { headers: { 'Content-Type': 'text/html' } });

const script = new Response('ok', { headers: { 'Content-Type': 'text/javascript' } });

interface Device {
  readonly language?: string;
  /** The page in the cache. */
  readonly cached?: Response;
}

function start(answer: Response, put: (path: string) => Promise<void>, { language = 'en', cached }: Device = {}) {
  const listeners = new Map<string, (event: object) => void>();
  const cache = { match: async () => cached?.clone(), put };
  runInNewContext(code, {
    URL,
    navigator: { userAgent: '', language },
    self: { location: { origin: 'https://app.test' }, addEventListener: listeners.set.bind(listeners), skipWaiting: async () => {} },
    caches: { match: cache.match, open: async () => cache },
    indexedDB: new IDBFactory(),
    fetch: async () => answer,
  });
  return listeners;
}

/** What it answers to a request, and what it does afterwards. */
async function answerTo(request: object, answer: Response, put: () => Promise<void>, device?: Device) {
  const given: Promise<Response>[] = [];
  const later: Promise<unknown>[] = [];
  start(answer, put, device).get('fetch')?.({
    request: { method: 'GET', ...request },
    respondWith: (response: Promise<Response>) => given.push(response),
    waitUntil: (work: Promise<unknown>) => later.push(work),
  });
  return { given: await given[0], later };
}

it.each([
  ['/static-content/symbols/eu.svg', new Response('ok'), 1],
  ['/assets/chart.js', script, 1],
  ['/assets/chart.js', new Response('ok', { headers: { 'Content-Type': 'text/plain' } }), 0],
  ['/assets/chart.css', new Response('ok', { headers: { 'Content-Type': 'text/plain' } }), 0],
  ['/assets/missing.js', pageWith(), 0],
])('answers the request for %s also if it cannot be cached', async (path, answer, stored) => {
  const request = { url: `https://app.test${path}`, destination: path.endsWith('svg') ? 'image' : 'script' };
  const { given, later } = await answerTo(request, answer, () => Promise.reject(new DOMException('No space', 'QuotaExceededError')));
  expect(given).toBe(answer);
  await expect(Promise.all(later)).resolves.toHaveLength(stored);
});

it.each([
  [['/assets/own.js'], 'own', 5, 1],
  [['/assets/own.js', '/assets/newer.js'], 'own', 5, 0],
  [[], 'own', 5, 0],
  [['/assets/own.js'], 'newer', 5, 0],
  [['/assets/own.js'], 'newer', 90, 1],
])('keeps the page of the server for the next start: %j instead of %s from %i minutes before', async (files, present, age, stored) => {
  const put = vi.fn(async () => {});
  const cached = pageWith(`/assets/${present}.js`);
  const page = pageWith(...files);
  cached.headers.set('Date', new Date(0).toUTCString());
  page.headers.set('Date', new Date(age * 60_000).toUTCString());
  const { later } = await answerTo({ url: 'https://app.test/1001/markets', mode: 'navigate' }, page, put, { cached });
  await Promise.all(later);
  expect(put).toHaveBeenCalledTimes(stored);
});

it.each([
  ['es', ['en', 'es_MX']],
  ['zh-TW', ['en', 'zh_Hant']],
  ['fr', ['en']],
])('stores the texts of the language %s for starts without a network', async (language, expected) => {
  const stored: string[] = [];
  const put = async (path: string) => void stored.push(path);
  let installed: Promise<unknown> | undefined;
  start(script, put, { language }).get('install')?.({ waitUntil: (work: Promise<unknown>) => (installed = work) });
  await installed;
  expect(stored).toEqual(['/assets/own.js', ...texts.filter((path) => expected.some((name) => path.includes(`/${name}-`)))]);
});
