import { useEffect } from 'react';
import { Connectivity } from '../backend/http/connectivity';
import { Screen } from '../design/controls/Screen';
import { ErrorView } from '../design/feedback/ErrorView';
import { Loggers } from '../core/logging/loggers';
import { NavigationKey } from '../core/navigation';
import { useService } from '../core/services';
import { useHolder, useHolderState } from '../core/useHolder';
import { PreloadHolder } from './preloadHolder';
import { PrepareDataKey } from './prepareData';
import { PendingLink } from './router/pendingLink';
import { Splash } from './Splash';

export function PreloadPage() {
  const prepare = useService(PrepareDataKey);
  const pendingLink = useService(PendingLink);
  const navigation = useService(NavigationKey);
  const { isOnline } = useService(Connectivity);
  const log = useService(Loggers).get('flowSplash');
  const holder = useHolder(() => new PreloadHolder({ prepare, pendingLink, navigation, isOnline, log }));
  const state = useHolderState(holder);

  useEffect(() => void holder.add({ type: 'PreloadStarted' }), [holder]);

  if (state.status !== 'error') return <Splash />;
  return (
    <Screen>
      <ErrorView failure={state.error} onRetry={() => holder.add({ type: 'PreloadStarted' })} />
    </Screen>
  );
}
