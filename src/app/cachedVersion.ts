import { whenIdle } from '../platform/whenIdle';

/** Longer than this nobody waits for a new version: it comes at the next start. */
const takeOverTimeout = 1500;

/**
 * A new version of the app waits until the app is opened the next time, and takes over before anything is shown.
 * True when the page is about to load again with it.
 */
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

/** Keeps the app on the device for the next start, once this one needs nothing more. */
export async function keepOnDevice(): Promise<void> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return;
  await whenIdle();
  await navigator.serviceWorker.register('/sw.js').catch(() => undefined);
}
