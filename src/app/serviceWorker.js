// Keeps the app itself on the device, so that it opens without a network. Answers of the broker are never kept here.
const version = '__VERSION__';
const files = ['__FILES__'];
const prefix = 'app-';
const own = prefix + version;

const brokerPaths = /^\/(api|api-b|static-content|static-content-b|pay|portal|site|outside|sandbox)(\/|$)/;

self.addEventListener('install', (event) => {
  event.waitUntil(caches.open(own).then((cache) => cache.addAll(files)));
});

self.addEventListener('activate', (event) => {
  event.waitUntil(
    (async () => {
      // The version before stays: another tab may still run it and load a part of it.
      const versions = (await caches.keys()).filter((name) => name.startsWith(prefix) && name !== own);
      await Promise.all(versions.slice(0, -1).map((name) => caches.delete(name)));
      await self.clients.claim();
    })(),
  );
});

// The page asks for this before it shows anything, so a new version never comes in the middle of something.
self.addEventListener('message', (event) => {
  if (event.data === 'take-over') self.skipWaiting();
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== self.location.origin || brokerPaths.test(pathname)) return;

  if (request.mode === 'navigate') {
    event.respondWith(caches.open(own).then(async (cache) => (await cache.match('/')) ?? fetch(request)));
    return;
  }
  event.respondWith(
    (async () => {
      const kept = (await (await caches.open(own)).match(request)) ?? (await caches.match(request));
      if (kept) return kept;
      const answer = await fetch(request);
      // Names below /assets/ change with their content, so what was fetched once stays right.
      if (answer.ok && pathname.startsWith('/assets/')) (await caches.open(own)).put(request, answer.clone());
      return answer;
    })(),
  );
});
