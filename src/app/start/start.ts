import { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { SignOutHooks } from '../../core/signOutHooks';
import { LocaleChoice } from '../../l10n/localeChoice';
import { AuthService } from '../../session/model/authService';
import { AppNavigation } from '../navigation/appNavigation';
import { openArrivals, PendingLink } from '../navigation/pendingLink';
import { buildAppRouter } from '../router/buildAppRouter';
import { needsSignIn } from '../router/needsSignIn';
import { configure } from './configure';
import { features } from './features';
import { guardFacts } from './guardFacts';
import { recheckGuards } from './recheckGuards';
import { registerBase } from './registerBase';
import { registerNavigation } from './registerNavigation';
import { runHooks } from './runHooks';
import { UserScope } from './userScope';

const loadUserFeatures = () => import('./userFeatures').then(({ userFeatures }) => userFeatures);

/** The phases from the first script to the first page. What a feature does at the start is in its `feature.ts`. */
export async function start() {
  const container = new Container();
  registerBase(container);
  registerNavigation(container);
  // Registered first: a session may end while services are still being created.
  const signOutHooks = container.get(SignOutHooks);
  for (const hook of features.flatMap(({ whenSignedOut = [] }) => whenSignedOut)) signOutHooks.add(() => hook(container));
  await configure(container, 'base', features);
  // Throws without texts. Every page would be blank, so the user gets a retry instead.
  container.get(LocaleChoice);

  const log = container.get(Loggers).get('main');
  const session = container.get(AuthService);
  const navigation = container.get(AppNavigation);
  const pendingLink = container.get(PendingLink);
  const isOpenedByLink = pendingLink.location !== undefined;
  const userScope = new UserScope(container, session, loadUserFeatures, log);
  const router = buildAppRouter({ navigation, pendingLink, facts: guardFacts(container, userScope) });
  recheckGuards(container, router);
  openArrivals(pendingLink, navigation, (link) => {
    if (session.status.value === 'authorized') return 'now';
    if (session.status.value !== 'signedOut') return 'later';
    return needsSignIn(link) ? 'afterSignIn' : 'now';
  });
  // A link that has started the app arrives with its first page. Signed-in users get there through the access code.
  if (isOpenedByLink) {
    const arrive = router.subscribe('onResolved', () => {
      arrive();
      if (session.status.value === 'signedOut') pendingLink.arrivals.next();
    });
  }
  runHooks(container, features, userScope);
  log.info('Show App', 'MainPresenter');
  return { container, router, navigation };
}
