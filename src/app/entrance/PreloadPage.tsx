import { Connectivity } from '../../backend/http/connectivity';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/useHolder';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Screen } from '../../design/page/Screen';
import { PendingLink } from '../navigation/pendingLink';
import { PreloadHolder } from './preloadHolder';
import { PrepareDataKey } from './prepareData';
import { Splash } from './Splash';

export function PreloadPage() {
  const prepare = useService(PrepareDataKey);
  const pendingLink = useService(PendingLink);
  const navigation = useService(NavigationKey);
  const { isOnline } = useService(Connectivity);
  const log = useService(Loggers).get('flowSplash');
  const holder = useHolder(() => new PreloadHolder({ prepare, pendingLink, navigation, isOnline, log }));
  const state = useHolderState(holder);

  if (state.status !== 'error') return <Splash />;
  return (
    <Screen>
      <ErrorView failure={state.error} onRetry={() => holder.add({ type: 'PreloadStarted' })} />
    </Screen>
  );
}
