import { filter, merge } from 'rxjs';
import type { Container } from '../../core/container';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { AuthService } from '../../session/model/authService';
import type { AppRouter } from '../router/buildAppRouter';
import { RequiredUpdate } from '../update/requiredUpdate';

/** Runs the guards of the current page again when their result may have changed. */
export function recheckGuards(container: Container, router: AppRouter): void {
  const session = container.get(AuthService);
  const configuration = container.get(RemoteConfiguration);
  merge(
    container.get(RequiredUpdate).update.pipe(filter((update) => update?.force === true)),
    configuration.isKnown.pipe(filter((isKnown) => isKnown && configuration.bool('disable_trading'))),
  ).subscribe(() => void router.invalidate());
  void session.ready.then(() => session.status.subscribe(() => void router.invalidate()));
}
