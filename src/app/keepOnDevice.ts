import { whenIdle } from '../platform/whenIdle';

/** Installs the service worker, which caches the app for the next start. Waits until the page is idle. */
export async function keepOnDevice(): Promise<void> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return;
  await whenIdle();
  await navigator.serviceWorker.register('/sw.js').catch(() => undefined);
}
