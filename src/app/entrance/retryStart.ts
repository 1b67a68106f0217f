import { appCaches } from '../../core/appCache';
import { delay } from '../../core/async/delay';
import { deployedVersion } from '../../core/async/deployedVersion';
import { isAppFile } from '../../core/isAppFile';
import { fetchCatalogue } from '../../l10n/catalogues';

const retryDelay = 3000;
/** Milliseconds after which the user may reload. The app's code is still awaited. */
const reloadAfter = 20_000;

/** Kept by a reload, but not by another visit. */
const { isRetry = false } = (history.state ?? {}) as { readonly isRetry?: boolean };
const mark = (isNext: boolean): void => history.replaceState({ ...history.state, isRetry: isNext }, '');

const reload = (): void => location.reload();

/** Not loaded again and again while another one is missing. */
const delivered = new Set<string>();

/** Whether the server sends the files of the start. The browser may have kept a wrong response: this replaces it. */
async function isDelivered(): Promise<boolean> {
  const files = [...document.querySelectorAll<HTMLLinkElement>('link[href^="/assets/"]')];
  const isRight = async ({ href }: HTMLLinkElement): Promise<boolean> => {
    if (delivered.has(href)) return true;
    const response = await fetch(href, { cache: 'reload', signal: AbortSignal.timeout(60_000) });
    await response.blob();
    const isFile = isAppFile(href, response);
    if (isFile) delivered.add(href);
    return isFile;
  };
  return (await Promise.all(files.map(isRight))).every(Boolean);
}

const outage = (): [key: string, english: string] =>
  navigator.onLine
    ? ['socket_not_authorised', 'Service currently unavailable. Please try again later.']
    : ['no_internet_connection_exception', 'No Internet Connection'];

let timer: ReturnType<typeof setTimeout> | undefined;
let isOver = false;
let notice: HTMLElement | undefined;

/** Uses nothing of the app, which has not been loaded. */
async function showNotice(locale: string, name: 'p' | 'button', key: string, english: string): Promise<void> {
  const texts = await Promise.race([fetchCatalogue(locale).catch(() => undefined), delay(1000)]);
  if (isOver) return;
  notice = document.createElement(name);
  notice.dir = 'auto';
  notice.textContent = texts?.[key] ?? english;
  document.getElementById('splash')?.append(notice);
}

export const retryStart = {
  /** The app's code is being loaded. */
  watch(locale: string): void {
    timer = setTimeout(async () => {
      addEventListener('online', reload);
      await showNotice(locale, 'button', 'error_load_again', 'Please try again');
      notice?.addEventListener('click', reload);
      // The response to the first request may be lost.
      while (!isOver && !(await isDelivered().catch(() => false))) await delay(retryDelay);
      if (!isOver) reload();
    }, reloadAfter);
  },

  /** The app's code has loaded. */
  end(): void {
    isOver = true;
    clearTimeout(timer);
    removeEventListener('online', reload);
    notice?.remove();
    if (isRetry) mark(false);
  },

  /**
   * The network or the server failed, a release has replaced the files, or the browser cannot read them: only that happens again
   * although the server has sent them.
   */
  async begin(locale: string): Promise<void> {
    clearTimeout(timer);
    notice?.remove();
    for (let isTold = false; ; isTold = true) {
      try {
        if (await deployedVersion.open()) return;
        // A damaged file would come from there again.
        await Promise.all((await appCaches()).map((name) => caches.delete(name)));
        if (await isDelivered()) break;
      } catch {
        // The server cannot be reached.
      }
      if (!isTold) await showNotice(locale, 'p', ...outage());
      await delay(retryDelay);
    }
    if (!isRetry) {
      mark(true);
      return reload();
    }
    notice?.remove();
    await retryStart.blameBrowser(locale);
  },

  async blameBrowser(locale: string): Promise<void> {
    await showNotice(locale, 'p', 'browser_too_old', 'This browser is too old for the app. Please update it, or use another device.');
    notice?.setAttribute('role', 'alert');
  },
};
