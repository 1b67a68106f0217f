import appConfiguration from '../../assets/config/app_config.json';
import logLevels from '../../assets/config/log_config.json';
import { registerBase as registerAccounts } from '../accounts/feature';
import { HttpClient } from '../backend/http/client';
import { registerBase as registerBackend } from '../backend/feature';
import { Database } from '../backend/storage/database';
import { DiagnosticLog } from '../backend/storage/diagnosticLog';
import { NamedStores } from '../backend/storage/namedStores';
import { registerBase as registerTexts } from '../l10n/feature';
import { registerBase as registerProfile } from '../session/model/registerUser';
import { AuthService } from '../session/model/authService';
import { registerBase as registerSession } from '../session/feature';
import { Analytics } from '../platform/analytics/analytics';
import { AppConfiguration } from '../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../platform/configuration/remoteConfiguration';
import { Container } from '../core/container';
import { logCastsTo } from '../core/json';
import { ConsoleOutput } from '../core/logging/consoleOutput';
import { Loggers, readLogConfiguration } from '../core/logging/loggers';
import { NavigationKey } from '../core/navigation';
import { routes } from '../core/routes';
import { createErrorReports } from '../platform/errorReports/createErrorReports';
import { ErrorReports } from '../platform/errorReports/errorReports';
import { configure } from './modules';
import { registerBase as registerApp } from './register';
import { AppNavigation } from './router/history';
import { openArrivals, PendingLink } from './router/pendingLink';
import { buildAppRouter } from './router/router';
import { DeviceSettings } from '../platform/settings/deviceSettings';
import { registerBase as registerTheme } from '../platform/settings/register';
import { UpdateCheck } from './update/requiredUpdate';
import { UserScope } from './userScope';

const baseModules = [
  { name: 'Backend', register: registerBackend },
  { name: 'App', register: registerApp },
  { name: 'Theme', register: registerTheme },
  { name: 'Texts', register: registerTexts },
  { name: 'Profile', register: registerProfile },
  { name: 'Session', register: registerSession },
  { name: 'Accounts', register: registerAccounts },
];

/** What fails here is asked for again when it is needed. */
const prepare = (container: Container): void =>
  void import('./warmUp').then(({ headStart }) => headStart(container)).catch(() => undefined);

const loadUserModules = () => import('./userModules').then(({ userModules }) => userModules);

/** Else the browser may clear the session when space gets short. A refusal changes nothing. */
const askForLastingStorage = (): void => void navigator.storage?.persist?.().catch(() => undefined);

/** The road from the first line of script to the first page. */
export async function start() {
  const build = new AppConfiguration(appConfiguration);
  const reports = createErrorReports(build.service('errors'));
  reports.listen();
  const loggers = new Loggers(readLogConfiguration(logLevels), import.meta.env.DEV ? [reports, new ConsoleOutput()] : [reports]);
  const database = new Database(loggers.get('common'));
  const diagnosticLog = new DiagnosticLog(database);
  loggers.addOutput(diagnosticLog);
  const log = loggers.get('main');
  log.info('Start app', 'Main');
  log.info('Setup utils', 'Main');
  logCastsTo(loggers.get('core'));

  const container = new Container();
  container.singleton(Loggers, () => loggers);
  container.singleton(AppConfiguration, () => build);
  container.singleton(ErrorReports, () => reports);
  container.singleton(Database, () => database);
  container.singleton(DiagnosticLog, () => diagnosticLog);
  const navigation = new AppNavigation();
  // Whoever opens the app itself is greeted; a link leads straight to its page.
  if (navigation.history.location.href === routes.preload.location()) navigation.replace(routes.splash.location());
  container.singleton(NavigationKey, () => navigation);
  const pendingLink = new PendingLink();
  container.singleton(PendingLink, () => pendingLink);
  await configure(container, 'base', baseModules);

  const session = container.get(AuthService);
  const userScope = new UserScope(container, session, loadUserModules, log);
  const updates = container.get(UpdateCheck);
  const configuration = container.get(RemoteConfiguration);

  const router = buildAppRouter({
    navigation,
    pendingLink,
    facts: async (guards) => {
      await session.ready;
      await userScope.settled;
      if (guards.includes('tradeDisabled')) await configuration.ready;
      return {
        session: session.facts,
        isTradingDisabled: configuration.bool('disable_trading'),
        takeUpdate: (from) => updates.takeLocation(from),
      };
    },
  });

  session.onSignedOut(() => navigation.forget());
  session.onSignedOut(() => pendingLink.forget());
  session.onSignedOut(() => container.get(HttpClient).forgetUser());
  session.onSignedOut(() => container.get(NamedStores).clearForSignOut());

  // Guards decide anew whenever somebody signs in or out.
  void session.ready.then(() => session.status.subscribe(() => void router.invalidate()));
  openArrivals(pendingLink, navigation, () => session.status.value === 'authorized');
  session.status.subscribe((status) => {
    if (status === 'locked') prepare(container);
    if (status === 'authorized') askForLastingStorage();
  });

  container.get(Analytics);
  void updates.ask();
  void container.get(DeviceSettings).sync();
  log.info('Show App', 'MainPresenter');
  return { container, router, navigation };
}
