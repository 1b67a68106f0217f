import { useEffect } from 'react';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Screen } from '../../design/page/Screen';
import { AuthService } from '../../session/model/authService';
import { PendingLink } from '../navigation/pendingLink';
import { PreloadKey } from './preload';
import { PreloadHolder } from './preloadHolder';
import { SplashLogo } from './SplashLogo';

export function PreloadPage({ params }: PageProps<typeof routes.preload>) {
  const preload = useService(PreloadKey);
  const pendingLink = useService(PendingLink);
  const navigation = useService(NavigationKey);
  const session = useService(AuthService);
  const log = useService(Loggers).get('flowSplash');
  const holder = useHolder(() => new PreloadHolder({ preload, pendingLink, navigation, session, log }));
  const state = useHolderState(holder);
  // `params` is a new object on every navigation, so the effect also runs if the page is opened again while it is still
  // shown.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they tell one arrival from the next
  useEffect(() => void holder.add({ type: 'PreloadStarted' }), [holder, params]);

  if (state.error === undefined) return <SplashLogo />;
  return (
    <Screen>
      <ErrorView failure={state.error} onRetry={() => holder.add({ type: 'PreloadStarted' })} />
    </Screen>
  );
}
