import { refreshes } from '../../core/async/refreshes';
import { brokerReturns } from '../../core/async/wakeUps';
import type { Container } from '../../core/container';
import type { Feature } from '../../core/feature';
import { AuthService } from '../../session/model/authService';
import { type HookName, runHook } from './runHook';
import type { UserScope } from './userScope';

/** Calls the hooks of features as long as the app runs. Those for sign-out are in `SignOutHooks`. */
export function runHooks(container: Container, features: readonly Feature[], userScope: Pick<UserScope, 'resume'>): void {
  const run = (hook: HookName): void => runHook(container, features, hook);
  run('whenStarted');
  container.get(AuthService).status.subscribe((status) => {
    if (status === 'locked') run('whenLocked');
    if (status === 'authorized') run('whenAuthorized');
  });
  brokerReturns.subscribe(() => run('whenOnline'));
  refreshes.subscribe(() => {
    run('whenResumed');
    userScope.resume();
  });
}
