// Caches the app, so that it opens without a network, and public pictures of the broker. Other responses are never cached
// here. `scripts/serviceWorker.ts` compiles it to `sw.js`.
import brokerAreas from '../../../assets/config/brokerPaths.json';
import {
  type StoredSubscription,
  storedLanguage,
  storedSession,
  storedSubscription,
  storedVisibility,
} from '../../backend/storage/storedEntries';
import { appCachePrefix } from '../../core/appCache';
import { isAppFile } from '../../core/isAppFile';
import { localeForDevice, localeName, readStoredLocale } from '../../l10n/locale';
import { maskMoney } from '../../notifications/model/maskMoney';
import { readEntry } from './readEntry';

declare const self: ServiceWorkerGlobalScope;

/** Set by the build: the app's files, and a hash of their names. */
declare const __FILES__: readonly string[];
declare const __VERSION__: string;

const own = appCachePrefix + __VERSION__;

/** `-b` marks a fallback domain. */
const brokerPaths = new RegExp(`^/(${brokerAreas.join('|')})(-b)?(/|$)`);

const hour = 3_600_000;
const day = 24 * hour;
/** By the server's clock. */
const sentAt = ({ headers }: Response): number => Date.parse(headers.get('date') ?? '');
const maxAge = ({ headers }: Response): number => Number(/max-age=(\d+)/.exec(headers.get('cache-control') ?? '')?.[1] ?? 0) * 1000;

interface PictureRules {
  readonly path: RegExp;
  /** Name of the cache. */
  readonly name: string;
  /** Milliseconds for which a picture is fresh. */
  readonly lifetime: (picture: Response) => number;
  /** Milliseconds for which a stale picture still replaces a failed request. */
  readonly reserve: number;
  readonly max: number;
}

const pictures: readonly PictureRules[] = [
  { path: /^\/static-content\/news\//, name: 'image_cache_v1', lifetime: () => 17 * day, reserve: 0, max: 3000 },
  { path: /^\/static-content\//, name: 'static-content', lifetime: maxAge, reserve: 30 * day, max: 3000 },
];

/** Never rejects: without space the response is simply not cached. */
async function keep(name: string, request: Request, response: Response, max = Number.POSITIVE_INFINITY): Promise<void> {
  try {
    const cache = await caches.open(name);
    await cache.put(request, response);
    const keys = await cache.keys();
    await Promise.all(keys.slice(0, Math.max(0, keys.length - max)).map((oldest) => cache.delete(oldest)));
  } catch {
    // Requested again the next time.
  }
}

async function picture(event: FetchEvent, { name, lifetime, reserve, max }: PictureRules): Promise<Response> {
  const { request } = event;
  const cached = await (await caches.open(name)).match(request);
  const left = cached ? sentAt(cached) + lifetime(cached) - Date.now() : Number.NaN;
  if (cached && left > 0) return cached;
  const spare = left > -reserve ? cached : undefined;
  try {
    const response = await fetch(request);
    if (response.ok) event.waitUntil(keep(name, request, response.clone(), max));
    return response.ok ? response : (spare ?? response);
  } catch (error) {
    if (spare) return spare;
    throw error;
  }
}

/** A file of the app from this version, or from an older one that is open in another tab. */
async function appFile(event: FetchEvent, pathname: string): Promise<Response> {
  const { request } = event;
  // Some servers add `Vary: Origin`, and only the page's own requests have that header.
  const options = { ignoreVary: true };
  const cached = (await (await caches.open(own)).match(request, options)) ?? (await caches.match(request, options));
  if (cached) return cached;
  const response = await fetch(request);
  // Names below /assets/ contain a hash of the content, so these files never become stale.
  if (pathname.startsWith('/assets/') && isAppFile(pathname, response)) event.waitUntil(keep(own, request, response.clone()));
  return response;
}

/** Versions have some files in common, so all scripts and styles of the page have to be of this one. */
function isOwnPage(text: string): boolean {
  const files = text.match(/\/assets\/[^"]+\.(js|css)/g) ?? [];
  return files.length > 0 && files.every((file) => __FILES__.includes(file));
}

/** Rejects if the server sends something else. */
async function fetchOwn(path: string, cache: RequestCache = 'reload'): Promise<Response> {
  const response = await fetch(path, { cache });
  const text = await response.clone().text();
  const isRight = path === '/' ? response.ok && isOwnPage(text) : text !== '' && isAppFile(path, response);
  if (!isRight) throw new Error(`${path} is not a file of this version`);
  // Browsers refuse to open a page from the cache that came by a redirect: a copy did not.
  return response.redirected ? new Response(response.body, response) : response;
}

/** The server may change the headers of the page without a new version: the next start gets them. */
async function refreshPage(cache: Cache): Promise<void> {
  const page = await fetchOwn('/');
  const present = await cache.match('/');
  // The app may have replaced it with that of a new version, while some servers still send the old one. Later, that was withdrawn.
  if (!present || sentAt(page) - sentAt(present) > hour || isOwnPage(await present.text())) await cache.put('/', page);
}

async function appPage(event: FetchEvent): Promise<Response> {
  const cache = await caches.open(own);
  event.waitUntil(refreshPage(cache).catch(() => undefined));
  return (await cache.match('/')) ?? fetch(event.request);
}

/** Without the texts of languages that the user does not read. English replaces texts that cannot be loaded. */
async function neededFiles(): Promise<readonly string[]> {
  const language = readStoredLocale(String(await readEntry(storedLanguage))) ?? localeForDevice(navigator.language);
  const texts = ['en', localeName(language)].map((name) => `/assets/${name}-`);
  return __FILES__.filter((path) => !path.endsWith('.json') || texts.some((start) => path.startsWith(start)));
}

self.addEventListener('install', (event) => {
  event.waitUntil(
    (async () => {
      const cache = await caches.open(own);
      const files = await neededFiles();
      // If one file is wrong, the installation fails, and the browser repeats it later: a cached file stays until the next version.
      const install = async (path: string): Promise<void> => {
        // The browser may have kept an older page, this one with its former headers, or a wrong response instead of a file.
        const file = path === '/' ? fetchOwn(path) : fetchOwn(path, 'default').catch(() => fetchOwn(path));
        await cache.put(path, await file);
      };
      // Three at a time, to leave bandwidth to the page.
      for (let i = 0; i < files.length; i += 3) await Promise.all(files.slice(i, i + 3).map(install));
      // Takes over at once, so that the next start runs this version. Open pages keep their own code.
      await self.skipWaiting();
    })(),
  );
});

self.addEventListener('activate', (event) => {
  event.waitUntil(
    (async () => {
      // The previous version stays: another tab may still run it and load parts of it.
      const versions = (await caches.keys()).filter((name) => name.startsWith(appCachePrefix) && name !== own);
      await Promise.all(versions.slice(0, -1).map((name) => caches.delete(name)));
      await self.clients.claim();
    })(),
  );
});

self.addEventListener('message', (event) => {
  if (event.data.type === 'notify') event.waitUntil(notify(event.data.payload));
});

self.addEventListener('push', (event) => {
  event.waitUntil(receive(read(event.data)));
});

/** Safari ends the subscription after three messages without a notification, even if a page was visible. */
const needsNotification = /AppleWebKit(?!.*Chrome)/.test(navigator.userAgent);

async function receive(message: Readonly<Record<string, unknown>>): Promise<void> {
  const visible = (await openPages()).filter(({ visibilityState }) => visibilityState === 'visible');
  if (visible.length > 0) {
    // It shows its messages itself, and may have missed this one while its connection was interrupted.
    for (const page of visible) page.postMessage({ type: 'push', payload: message });
    if (!needsNotification) return;
    await notify(message, { silent: true });
    for (const notification of await self.registration.getNotifications({ tag: tagOf(message) })) notification.close();
    return;
  }
  // After a sign-out without a network, the broker still sends the messages of that user.
  if (isForEverybody(message) || (await readEntry(storedSession))) await notify(message);
}

const isForEverybody = ({ landing }: Readonly<Record<string, unknown>>): boolean => String(landing) === 'true';

/** As in the app: amounts are hidden until the user wants to see them. */
async function areAmountsShown(): Promise<boolean> {
  const stored = await readEntry(storedVisibility);
  return typeof stored === 'object' && stored !== null && 'showBalanceRelated' in stored && String(stored.showBalanceRelated) === 'true';
}

/** Browsers revoke the permission of apps that show nothing for a push, so an unreadable one is shown without text. */
function read(data: PushMessageData | null): Readonly<Record<string, unknown>> {
  try {
    return data?.json() ?? {};
  } catch {
    return {};
  }
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

/** The same for both copies of a message: one comes through the open app, one through the browser's push service. */
const tagOf = (message: Readonly<Record<string, unknown>>): string => textOf(message.uniqueMessageId) || JSON.stringify(message);

async function notify(message: Readonly<Record<string, unknown>>, options: NotificationOptions = {}): Promise<void> {
  const { title, body, image, uniqueMessageId: id, link } = message;
  const isShown = isForEverybody(message) || (await areAmountsShown());
  return self.registration.showNotification(textOf(title) || 'QRV', {
    body: isShown ? textOf(body) : maskMoney(textOf(body)),
    icon: textOf(image) || '/icon-192.png',
    badge: '/badge-96.png',
    tag: tagOf(message),
    data: { id: textOf(id), link: textOf(link) },
    ...options,
  });
}

/** Most recently focused first. */
async function openPages(): Promise<readonly WindowClient[]> {
  const all = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  return all.filter(({ frameType, url }) => frameType !== 'nested' && !brokerPaths.test(new URL(url).pathname));
}

self.addEventListener('pushsubscriptionchange', (event) => {
  event.waitUntil(renewSubscription());
});

/** The browser has ended the subscription by itself. If the renewal fails, the next start of the app subscribes again. */
async function renewSubscription(): Promise<void> {
  const stored = (await readEntry(storedSubscription)) as StoredSubscription | undefined;
  if (!stored) return;
  const { url, publicKey, transport, serialNumber } = stored;
  const subscription = await self.registration.pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: publicKey });
  const body = JSON.stringify({ transport, serialNumber, subscription });
  await fetch(url, { method: 'POST', body, headers: { 'Content-Type': 'application/json' } });
}

self.addEventListener('notificationclick', (event) => {
  const { notification } = event;
  notification.close();
  event.waitUntil(openMessage(notification.data));
});

async function openMessage({ id, link }: { readonly id: string; readonly link: string }): Promise<unknown> {
  const [page] = await openPages();
  if (page) {
    page.postMessage({ type: 'message-opened', id, link });
    return page.focus();
  }
  // The app removes both from the address, and checks whether this user may open the link.
  const opened = await self.clients.openWindow(`/#${new URLSearchParams({ message: id, link })}`);
  // iPhones open their start page instead.
  if (opened && !opened.url.includes('#')) opened.postMessage({ type: 'message-opened', id, link });
  return opened;
}

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  const isOwn = origin === self.location.origin;
  const rules = isOwn && request.destination === 'image' && pictures.find(({ path }) => path.test(pathname));
  if (rules) return event.respondWith(picture(event, rules));
  if (request.method !== 'GET' || !isOwn || brokerPaths.test(pathname)) return;
  // The page looks for a newer version.
  if (request.cache === 'no-store') return;

  if (request.mode === 'navigate') {
    event.respondWith(appPage(event));
    return;
  }
  event.respondWith(appFile(event, pathname));
});
