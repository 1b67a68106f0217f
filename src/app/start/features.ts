import { filter, pairwise } from 'rxjs';
import { backend } from '../../backend/feature';
import { HttpClient } from '../../backend/http/httpClient';
import { DiagnosticLog } from '../../backend/storage/diagnosticLog';
import { forgetOldPayments } from '../../backend/storage/forgetOldPayments';
import { NamedStores } from '../../backend/storage/namedStores';
import { isStoreBuild } from '../../core/application';
import { deployedVersion } from '../../core/async/deployedVersion';
import type { Container } from '../../core/container';
import type { Feature } from '../../core/feature';
import { Loggers } from '../../core/log/loggers';
import { toasts } from '../../design/feedback/toasts';
import { drafts } from '../../design/form/drafts';
import { busy } from '../../design/page/busy';
import { texts } from '../../l10n/feature';
import { Texts } from '../../l10n/texts';
import { pushes } from '../../notifications/push/feature';
import { platform } from '../../platform/feature';
import { keepOnDevice } from '../../platform/keepOnDevice';
import { keepVisitor, readVisitor } from '../../profile/support/chatVisitor';
import { session } from '../../session/feature';
import { AuthService } from '../../session/model/authService';
import { AppNavigation } from '../navigation/appNavigation';
import { PendingLink } from '../navigation/pendingLink';
import { RequiredUpdate } from '../update/requiredUpdate';

const homePrefetch = () => import('./prefetchHomeData');
/** Failures are ignored, because the first page repeats the requests. */
const prefetchData = (container: Container) =>
  homePrefetch()
    .then(({ prefetchHomeData }) => prefetchHomeData(container))
    .catch(() => undefined);

/** Clears what the last user has left behind, but not the contact of somebody who asks for help because they cannot sign in. */
async function clearLastUser(stores: NamedStores): Promise<void> {
  const chat = stores.open('Chat');
  const visitor = await readVisitor(chat).catch(() => undefined);
  await stores.clearForSignOut();
  if (visitor) await keepVisitor(chat, visitor);
}

const shell: Feature = {
  name: 'App',
  register(container) {
    container.singleton(RequiredUpdate, () => {
      const isAvailable = async () => isStoreBuild || (await deployedVersion.isNew());
      return new RequiredUpdate(container.get(HttpClient), container.get(Loggers).get('flowUpdate'), isAvailable);
    });
  },
  whenStarted(container) {
    void container.get(RequiredUpdate).ask();
    const { hasTokens$, forcedSignOuts, ready, status } = container.get(AuthService);
    const log = container.get(Loggers).get('flowApp');
    busy.layers.pipe(pairwise()).subscribe(([before, now]) => {
      const isMore = now.page + now.app > before.page + before.app;
      log.info(`${isMore ? 'Show' : 'Hide'} loading overlay`, `${isMore ? 'Start' : 'Finish'}CustomScaffoldEvent`);
    });
    const diagnosticLog = container.get(DiagnosticLog);
    hasTokens$.pipe(filter(Boolean)).subscribe(() => {
      void prefetchData(container);
      diagnosticLog.beginUser().catch((error: unknown) => log.exception('The log may be kept too long', error));
    });
    forcedSignOuts.subscribe(({ l10n }) => toasts.show({ text: container.get(Texts).message(l10n), tone: 'error' }));
    // Without an access code, a reload ends the session without a sign-out: its data still has to be cleared.
    void ready.then(() => {
      if (status.value !== 'signedOut') return;
      const stores = container.get(NamedStores);
      void Promise.allSettled([clearLastUser(stores), forgetOldPayments(stores.open('Journals')), diagnosticLog.clearLastUser()]);
    });
  },
  whenLocked: () =>
    void homePrefetch()
      .then(({ prefetchHomeCode }) => prefetchHomeCode())
      .catch(() => undefined),
  whenAuthorized(container) {
    drafts.claim(container.get(AuthService).userId);
    void container.get(RequiredUpdate).ask();
  },
  whenOnline: (container) => container.get(RequiredUpdate).ask(),
  whenResumed(container) {
    void container.get(RequiredUpdate).ask();
    void keepOnDevice();
    if (container.get(AuthService).status.value !== 'signedOut') return;
    forgetOldPayments(container.get(NamedStores).open('Journals')).catch(() => undefined);
  },
  whenSignedOut: [
    (container) => container.get(AppNavigation).forget(),
    (container) => container.get(PendingLink).forget(),
    () => toasts.hide(),
    () => drafts.clearAll(),
    (container) => container.get(DiagnosticLog).clear(),
  ],
};

/** Features of the base scope. Those that need a signed-in user are in `userFeatures`. */
export const features: readonly Feature[] = [backend, platform, texts, session, pushes, shell];
