import { appCaches } from '../appCache';
import { isAppFile } from '../isAppFile';
import { dedupe } from './dedupe';
import { delay } from './delay';
import { withTimeout } from './withTimeout';

const timeout = 10_000;
const triedKey = 'triedVersion';

/**
 * The script that starts the app. A hash of its content is part of the name, so every version has another one. A page that a gateway
 * sends instead has none.
 */
const entryOf = (page: ParentNode): string | undefined =>
  page.querySelector('script[type=module][src^="/assets/"]')?.getAttribute('src') ?? undefined;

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

/**
 * Otherwise the service worker would answer the reload with the old version. On a full device the old page is removed, which needs
 * no space: then the reload comes from the server.
 */
async function replaceCachedPage(page: Response): Promise<void> {
  const replace = async (name: string): Promise<unknown> => {
    const cache = await caches.open(name);
    // Browsers refuse to open a page from the cache that came by a redirect: a copy did not.
    return cache.put('/', new Response(page.clone().body, page)).catch(() => cache.delete('/'));
  };
  await Promise.all((await appCaches()).map(replace));
}

interface NewPage {
  readonly page: Response;
  readonly content: Document;
  /** The script that it starts. */
  readonly entry: string;
}

/** The server's page; undefined if it is the running one. Rejects without a response. */
async function findNewPage(): Promise<NewPage | undefined> {
  // The service worker lets requests with `no-store` pass.
  const page = await withTimeout(
    timeout,
    (signal) => fetch('/', { cache: 'no-store', signal }),
    () => new Error('The server does not answer'),
  );
  if (!page.ok) throw new Error(`The server answers with ${page.status}`);
  const content = new DOMParser().parseFromString(await page.clone().text(), 'text/html');
  const entry = entryOf(content);
  return entry === undefined || entry === entryOf(document) ? undefined : { page, content, entry };
}

/**
 * While some servers still have the old version, the new page may arrive without its files: it could only reload itself. Does not load
 * them, nor wait for slow servers: a late reload would interrupt what the user does next.
 */
async function hasFiles(page: Document): Promise<boolean> {
  const files = [...page.querySelectorAll('link[href^="/assets/"], script[src^="/assets/"]')];
  const isSent = async (file: Element): Promise<boolean> => {
    const path = file.getAttribute('href') ?? file.getAttribute('src') ?? '';
    const isRight = async (method: string): Promise<boolean> => isAppFile(path, await fetch(path, { method, cache: 'no-store' }));
    // Some servers refuse `HEAD`.
    return (await isRight('HEAD')) || isRight('GET');
  };
  const areSent = Promise.all(files.map(isSent)).then((answers) => answers.every(Boolean));
  return Promise.race([areSent, delay(3000).then(() => true)]);
}

/** The version of the app on its server, which may be newer than the running one. */
export const deployedVersion = {
  isNew: async (): Promise<boolean> => (await findNewPage()) !== undefined,

  /**
   * Reloads the page with a new version. Resolves with true if it is about to reload, and with false if there is none. By itself the
   * app tries that once for each version, a user who has asked for it as often as they want.
   */
  open: dedupe(async (isAsked = false): Promise<boolean> => {
    const found = await findNewPage();
    if (!found || !(await hasFiles(found.content)) || !(isFirstTry(found.entry) || isAsked)) return false;
    await replaceCachedPage(found.page).catch(() => undefined);
    location.reload();
    return true;
  }),
};
