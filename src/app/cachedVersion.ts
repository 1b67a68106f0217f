import { whenIdle } from '../platform/whenIdle';

/** Milliseconds. If an update takes longer, it is installed at the next start. */
const takeOverTimeout = 1500;

/** Activates an update that was downloaded earlier, before anything is shown. Resolves with true if the page is about to reload. */
export async function takeNewVersion(): Promise<boolean> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return false;
  try {
    const waiting = (await navigator.serviceWorker.getRegistration())?.waiting;
    if (!waiting) return false;
    const taken = new Promise<boolean>((resolve) => {
      navigator.serviceWorker.addEventListener('controllerchange', () => resolve(true), { once: true });
      setTimeout(() => resolve(false), takeOverTimeout);
    });
    waiting.postMessage('take-over');
    if (!(await taken)) return false;
    location.reload();
    return true;
  } catch {
    return false;
  }
}

/** Installs the service worker, which caches the app for the next start. Waits until the page is idle. */
export async function keepOnDevice(): Promise<void> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return;
  await whenIdle();
  await navigator.serviceWorker.register('/sw.js').catch(() => undefined);
}
