import { filter, merge, skip } from 'rxjs';
import appConfiguration from '../../assets/config/app_config.json';
import logLevels from '../../assets/config/log_config.json';
import { Connectivity } from '../backend/http/connectivity';
import { Database } from '../backend/storage/database';
import { DiagnosticLog } from '../backend/storage/diagnosticLog';
import { NamedStores } from '../backend/storage/namedStores';
import { Container } from '../core/container';
import { ConsoleOutput } from '../core/log/consoleOutput';
import { Loggers, readLogConfiguration } from '../core/log/loggers';
import { NavigationKey, OutsideLinksKey } from '../core/routing/navigation';
import { routes } from '../core/routing/routes';
import { SignOutHooks } from '../core/signOutHooks';
import { logCastsTo } from '../core/wire/json';
import { toasts } from '../design/feedback/toasts';
import { LocaleChoice } from '../l10n/localeChoice';
import { Texts } from '../l10n/texts';
import { PushServiceKey } from '../notifications/push/feature';
import { Analytics } from '../platform/analytics/analytics';
import { AppConfiguration } from '../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../platform/configuration/remoteConfiguration';
import { Countries } from '../platform/countries/countries';
import { createErrorReports } from '../platform/errorReports/createErrorReports';
import { ErrorReports } from '../platform/errorReports/errorReports';
import { DeviceSettings } from '../platform/settings/deviceSettings';
import { AuthService } from '../session/model/authService';
import { UserService } from '../session/model/userService';
import { Registration } from '../session/registration/model/registration';
import { configure } from './configure';
import { EarlyStart } from './entrance/earlyStart';
import { features } from './features';
import { AppNavigation } from './navigation/appNavigation';
import { openArrivals, PendingLink } from './navigation/pendingLink';
import { takeOpenedMessage } from './navigation/takeOpenedMessage';
import { buildAppRouter } from './router/buildAppRouter';
import type { GuardName } from './router/guards';
import { RequiredUpdate } from './update/requiredUpdate';
import { UserScope } from './userScope';

const prepare = (container: Container): void =>
  container.get(EarlyStart).begin(import('./prefetchHome').then(({ prefetchHome }) => prefetchHome(container)));

/** They decide by what the broker has configured. */
const configured: ReadonlySet<GuardName> = new Set(['tradeDisabled', 'tradeEnabled', 'registrationFlow']);

const loadClientFeatures = () => import('./clientFeatures').then(({ clientFeatures }) => clientFeatures);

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
  const signOutHooks = new SignOutHooks();
  container.singleton(Loggers, () => loggers);
  container.singleton(SignOutHooks, () => signOutHooks);
  container.singleton(AppConfiguration, () => build);
  container.singleton(ErrorReports, () => reports);
  container.singleton(Database, () => database);
  container.singleton(DiagnosticLog, () => diagnosticLog);
  const navigation = new AppNavigation();
  const opened = takeOpenedMessage(navigation);
  // Whoever opens the app itself is greeted; a link leads straight to its page.
  if (!opened && navigation.history.location.href === routes.preload.location()) navigation.replace(routes.splash.location());
  container.singleton(NavigationKey, () => navigation);
  const pendingLink = new PendingLink();
  if (opened?.link) pendingLink.set(opened.link);
  container.singleton(PendingLink, () => pendingLink);
  container.singleton(OutsideLinksKey, () => ({ open: (link) => pendingLink.set(link), openedMessage: opened?.id }));
  await configure(container, 'base', features);
  // Without its texts every page would be blank: then this fails, and another try is offered.
  container.get(LocaleChoice);

  const session = container.get(AuthService);
  const userScope = new UserScope(container, session, loadClientFeatures, log);
  const updates = container.get(RequiredUpdate);
  const configuration = container.get(RemoteConfiguration);
  const countries = container.get(Countries);

  const router = buildAppRouter({
    navigation,
    pendingLink,
    facts: async (guards) => {
      await session.ready;
      await userScope.ready;
      if (guards.some((guard) => configured.has(guard))) {
        await configuration.ready;
        // Some of it holds for single countries: until the client's is known, trading would be open where it is not allowed.
        if (session.status.value === 'authorized') await countries.load().catch(() => undefined);
      }
      if (guards.includes('newerVersion')) await updates.ready;
      return {
        session: session.facts,
        isTradingDisabled: configuration.bool('disable_trading'),
        hasUpdate: updates.update.value !== undefined,
        isLegacyRegistration: () => configuration.bool('is_legacy_registration'),
        lead: container.get(Registration).lead,
        takeUpdate: (from) => updates.takeLocation(from),
      };
    },
  });

  signOutHooks.add(() => navigation.forget());
  signOutHooks.add(() => pendingLink.forget());
  signOutHooks.add(() => toasts.hide());
  signOutHooks.add(() => diagnosticLog.clear());
  session.losses.subscribe(({ l10n }) => toasts.show({ text: container.get(Texts).message(l10n), tone: 'error' }));
  // A reload may have ended a session that had no code yet: nobody has cleaned up after it.
  void session.ready.then(() => {
    if (session.status.value === 'signedOut')
      void Promise.allSettled([container.get(NamedStores).clearForSignOut(), diagnosticLog.clear()]);
  });

  // What could not be asked is asked again when there is a better chance, and the guards look again.
  const { returns } = container.get(Connectivity);
  merge(returns, session.status.pipe(filter((status) => status === 'authorized'))).subscribe(() => {
    void updates.ask();
    void configuration.ask();
  });
  merge(
    updates.update.pipe(filter((update) => update?.force === true)),
    configuration.isKnown.pipe(filter((isKnown) => isKnown && configuration.bool('disable_trading'))),
  ).subscribe(() => void router.invalidate());

  // Guards decide anew whenever somebody signs in or out.
  void session.ready.then(() => session.status.subscribe(() => void router.invalidate()));
  openArrivals(pendingLink, navigation, () => session.status.value === 'authorized');
  session.status.subscribe((status) => {
    if (status === 'locked') prepare(container);
    if (status === 'authorized') askForLastingStorage();
  });

  container.get(Analytics).follow(container.get(UserService).user);
  void updates.ask();
  const settings = container.get(DeviceSettings);
  void settings.sync();
  returns.subscribe(() => void settings.sync());
  // The broker knows now who holds this device, and what they have chosen on another one.
  void session.ready.then(() => session.isDeviceLinked.pipe(skip(1), filter(Boolean)).subscribe(() => void settings.sync()));
  void container.get(PushServiceKey);
  log.info('Show App', 'MainPresenter');
  return { container, router, navigation };
}
