// Keeps the app itself on the device, so that it opens without a network, and the broker's public pictures. Other answers
// of the broker are never kept here.
const version = '__VERSION__';
const files = ['__FILES__'];
const prefix = 'app-';
const own = prefix + version;

const brokerPaths = /^\/(api|api-b|static-content|static-content-b|pay|portal|site|outside|sandbox)(\/|$)/;

const day = 86_400_000;
const maxAge = ({ headers }) => Number(/max-age=(\d+)/.exec(headers.get('cache-control'))?.[1] ?? 0) * 1000;

/** How long a picture is shown without asking again, how much longer in place of a failure, and how many are kept. */
const pictures = [
  { path: /^\/static-content\/news\//, name: 'image_cache_v1', lifetime: () => 17 * day, reserve: 0, most: 3000 },
  { path: /^\/static-content\//, name: 'static-content', lifetime: maxAge, reserve: 30 * day, most: 3000 },
];

/** Without space an answer is not kept; whoever asked has it all the same. */
async function keep(name, request, answer, most = Number.POSITIVE_INFINITY) {
  try {
    const cache = await caches.open(name);
    await cache.put(request, answer);
    const keys = await cache.keys();
    await Promise.all(keys.slice(0, Math.max(0, keys.length - most)).map((oldest) => cache.delete(oldest)));
  } catch {
    // Asked for anew the next time.
  }
}

async function picture(event, { name, lifetime, reserve, most }) {
  const { request } = event;
  const kept = await (await caches.open(name)).match(request);
  const left = kept ? Date.parse(kept.headers.get('date')) + lifetime(kept) - Date.now() : Number.NaN;
  if (left > 0) return kept;
  try {
    const answer = await fetch(request);
    if (answer.ok) event.waitUntil(keep(name, request, answer.clone(), most));
    return answer;
  } catch (error) {
    if (left > -reserve) return kept;
    throw error;
  }
}

/** A part of the app: of this version, else of the one that an open tab still runs. */
async function part(event, pathname) {
  const { request } = event;
  const kept = (await (await caches.open(own)).match(request)) ?? (await caches.match(request));
  if (kept) return kept;
  const answer = await fetch(request);
  // Names below /assets/ change with their content, so what was fetched once stays right.
  if (answer.ok && pathname.startsWith('/assets/')) event.waitUntil(keep(own, request, answer.clone()));
  return answer;
}

self.addEventListener('install', (event) => {
  event.waitUntil(
    (async () => {
      const cache = await caches.open(own);
      // A few at a time: whoever uses the app meanwhile needs the line, too.
      for (let i = 0; i < files.length; i += 3) await cache.addAll(files.slice(i, i + 3));
    })(),
  );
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
  if (event.data.type === 'notify') event.waitUntil(notify(event.data.payload));
});

// A page that is looked at shows its messages itself.
self.addEventListener('push', (event) => {
  event.waitUntil(
    openPages().then((pages) => pages.some(({ visibilityState }) => visibilityState === 'visible') || notify(read(event.data))),
  );
});

/** Browsers take the right to send away from an app that shows nothing for a message, so an unreadable one is shown without its text. */
function read(data) {
  try {
    return data.json() ?? {};
  } catch {
    return {};
  }
}

/** The same message, come by two ways, stands there once. */
function notify({ title, body, image, uniqueMessageId: id, link }) {
  const text = (value) => (typeof value === 'string' ? value : '');
  return self.registration.showNotification(text(title) || 'QRV', {
    body: text(body),
    icon: text(image) || '/icon-192.png',
    badge: '/badge-96.png',
    ...(text(id) && { tag: id }),
    data: { id: text(id), link: text(link) },
  });
}

/** The one that was looked at last comes first. */
async function openPages() {
  const all = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  return all.filter(({ frameType, url }) => frameType !== 'nested' && !brokerPaths.test(new URL(url).pathname));
}

self.addEventListener('notificationclick', (event) => {
  const { notification } = event;
  notification.close();
  event.waitUntil(openMessage(notification.data));
});

async function openMessage({ id, link }) {
  const [page] = await openPages();
  if (page) {
    page.postMessage({ type: 'message-opened', id, link });
    return page.focus();
  }
  // The app takes them out of the address again; it knows which links lead to a page of it, and who may see that.
  return self.clients.openWindow(`/#${new URLSearchParams({ message: id, link })}`);
}

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  const kind = request.destination === 'image' && origin === self.location.origin && pictures.find(({ path }) => path.test(pathname));
  if (kind) return event.respondWith(picture(event, kind));
  if (request.method !== 'GET' || origin !== self.location.origin || brokerPaths.test(pathname)) return;

  if (request.mode === 'navigate') {
    event.respondWith(caches.open(own).then(async (cache) => (await cache.match('/')) ?? fetch(request)));
    return;
  }
  event.respondWith(part(event, pathname));
});
