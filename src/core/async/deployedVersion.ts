import { appCachePrefix } from '../appCache';
import { dedupe } from './dedupe';
import { withTimeout } from './withTimeout';

const timeout = 10_000;
const triedKey = 'triedVersion';

/** The script that starts the app. A hash of its content is part of the name, so every version has another one. */
const entryOf = (page: ParentNode): string | undefined => page.querySelector('script[type=module][src]')?.getAttribute('src') ?? undefined;

/** Prevents endless reloads if the server keeps sending an older version than it has announced. */
function isFirstTry(entry: string): boolean {
  try {
    const isFirst = sessionStorage.getItem(triedKey) !== entry;
    sessionStorage.setItem(triedKey, entry);
    return isFirst;
  } catch {
    // Storage is blocked, and the service worker with it: the reload comes from the server.
    return true;
  }
}

/** Otherwise the service worker would answer the reload with the old version. */
async function replaceCachedPage(page: Response): Promise<void> {
  const names = (await globalThis.caches?.keys()) ?? [];
  const ofApp = names.filter((name) => name.startsWith(appCachePrefix));
  await Promise.all(ofApp.map(async (name) => (await caches.open(name)).put('/', page.clone())));
}

/**
 * Reloads the page if the server has another version of the app than the running one. Resolves with true if it is about to
 * reload, and with false if there is nothing new. Rejects if the server cannot be reached.
 */
export const openDeployedVersion = dedupe(async (): Promise<boolean> => {
  // The service worker lets requests with `no-store` pass.
  const page = await withTimeout(
    timeout,
    (signal) => fetch('/', { cache: 'no-store', signal }),
    () => new Error('The server does not answer'),
  );
  if (!page.ok) throw new Error(`The app is answered with ${page.status}`);
  const deployed = entryOf(new DOMParser().parseFromString(await page.clone().text(), 'text/html'));
  if (deployed === undefined || deployed === entryOf(document) || !isFirstTry(deployed)) return false;
  await replaceCachedPage(page).catch(() => undefined);
  location.reload();
  return true;
});
