import { deployedVersion } from '../../core/async/deployedVersion';
import { fetchCatalogue } from '../../l10n/catalogues';

const retryDelay = 3000;

/** Kept by a reload, but not by another visit. */
const { isRetry = false } = (history.state ?? {}) as { readonly isRetry?: boolean };
const mark = (isNext: boolean): void => history.replaceState({ ...history.state, isRetry: isNext }, '');

/** Uses nothing of the app, which this browser cannot run. */
async function tellTooOld(locale: string): Promise<void> {
  const texts = await fetchCatalogue(locale).catch(() => undefined);
  const splash = document.getElementById('splash');
  if (!splash) return;
  const text = document.createElement('p');
  text.setAttribute('role', 'alert');
  text.textContent = texts?.browser_too_old ?? 'This browser is too old for the app. Please update it, or use another device.';
  splash.append(text);
}

export const retryStart = {
  /** The app's code has loaded. */
  end(): void {
    if (isRetry) mark(false);
  },

  /** The network failed, a release has replaced the files, or the browser cannot read them: only that happens twice. */
  async begin(locale: string): Promise<void> {
    try {
      if (await deployedVersion.open()) return;
      if (isRetry) return await tellTooOld(locale);
      mark(true);
    } catch {
      // The server cannot be reached.
    }
    setTimeout(() => location.reload(), retryDelay);
  },
};
