import { Connectivity } from '../../backend/http/connectivity';
import { isSeen$ } from '../../core/async/wakeUps';
import type { Container } from '../../core/container';
import type { Feature } from '../../core/feature';
import { Loggers } from '../../core/log/loggers';
import { AuthService } from '../../session/model/authService';

/** Milliseconds in the background after which `whenResumed` runs. */
const longPause = 5 * 60_000;

/** Calls the hooks of features as long as the app runs. Those for sign-out are in `SignOutHooks`. */
export function runHooks(container: Container, features: readonly Feature[]): void {
  const log = container.get(Loggers).get('main');
  const run = (hook: 'whenStarted' | 'whenLocked' | 'whenAuthorized' | 'whenOnline' | 'whenResumed'): void => {
    for (const feature of features) {
      try {
        feature[hook]?.(container);
      } catch (error) {
        log.exception(`Got an error during ${hook.replace('when', 'on')} call`, error, feature.name);
      }
    }
  };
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
