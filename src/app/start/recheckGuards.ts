import { combineLatest, distinctUntilChanged, map, merge, skip } from 'rxjs';
import type { Container } from '../../core/container';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { AuthService } from '../../session/model/authService';
import { UserService } from '../../session/model/userService';
import type { AppRouter } from '../router/buildAppRouter';
import { RequiredUpdate } from '../update/requiredUpdate';

/** Runs the guards of the current page again when their result may have changed. */
export function recheckGuards(container: Container, router: AppRouter): void {
  const session = container.get(AuthService);
  const configuration = container.get(RemoteConfiguration);
  const isForced = container.get(RequiredUpdate).update.pipe(map((update) => update?.force === true));
  // Trading may be disabled for single countries.
  const isTradingDisabled = combineLatest([configuration.entries, container.get(UserService).user, container.get(Countries).list]).pipe(
    map(() => configuration.bool('disable_trading')),
  );
  merge(...[isForced, isTradingDisabled].map((switched) => switched.pipe(distinctUntilChanged(), skip(1)))).subscribe(
    () => void router.invalidate(),
  );
  // The first page waits for the first status. Opened again before the router is rendered, it would stay empty after a redirect.
  void session.ready.then(() => session.status.pipe(skip(1)).subscribe(() => void router.invalidate()));
}
