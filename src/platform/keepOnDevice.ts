import { whenIdle } from './whenIdle';

/**
 * Installs the service worker, which caches the app for the next start. Waits until the page is idle. Called again, it looks
 * for a new version: browsers do that only when a page is opened.
 */
export async function keepOnDevice(): Promise<void> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return;
  await whenIdle();
  const registration = await navigator.serviceWorker.getRegistration();
  await (registration?.update() ?? navigator.serviceWorker.register('/sw.js')).catch(() => undefined);
}
