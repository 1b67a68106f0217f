import { Connectivity } from '../../backend/http/connectivity';
import { isSeen$ } from '../../core/async/wakeUps';
import type { Container } from '../../core/container';
import type { Feature } from '../../core/feature';
import { AuthService } from '../../session/model/authService';
import { type HookName, runHook } from './runHook';

/** Milliseconds in the background after which `whenResumed` runs. */
const longPause = 5 * 60_000;

/** Calls the hooks of features as long as the app runs. Those for sign-out are in `SignOutHooks`. */
export function runHooks(container: Container, features: readonly Feature[]): void {
  const run = (hook: HookName): void => runHook(container, features, hook);
  run('whenStarted');
  container.get(AuthService).status.subscribe((status) => {
    if (status === 'locked') run('whenLocked');
    if (status === 'authorized') run('whenAuthorized');
  });
  container.get(Connectivity).returns.subscribe(() => run('whenOnline'));
  let lastSeen = Date.now();
  isSeen$.subscribe((isVisible) => {
    if (isVisible && Date.now() - lastSeen >= longPause) run('whenResumed');
    lastSeen = Date.now();
  });
}
