import { ApiModelKey } from '../backend/http/apiModel';
import { fetchOutside } from '../backend/http/fetchOutside';
import { HttpClient } from '../backend/http/httpClient';
import { NamedStores } from '../backend/storage/namedStores';
import { ServiceKey } from '../core/container';
import type { Feature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { TextServiceKey } from '../l10n/corrections';
import { ErrorsReportedKey } from '../l10n/feature';
import { localeForDevice, readStoredLocale } from '../l10n/locale';
import { LocaleChoice } from '../l10n/localeChoice';
import { Analytics } from './analytics/analytics';
import { campaignIn } from './analytics/campaignIn';
import { createAdapters } from './analytics/createAdapters';
import { AppConfiguration } from './configuration/appConfiguration';
import { BrokerApi } from './configuration/brokerApi';
import { RemoteConfiguration } from './configuration/remoteConfiguration';
import { Countries } from './countries/countries';
import { ErrorReports } from './errorReports/errorReports';
import { DeviceSettings } from './settings/deviceSettings';
import { keepFirstTheme } from './settings/keepFirstTheme';
import { SettingsSync } from './settings/settingsSync';
import { showTheme } from './settings/showTheme';
import { ThemeSetting } from './settings/themeSetting';

/** Whether the broker knows this device as that of the signed-in user. */
export const DeviceLinkedKey = new ServiceKey<() => boolean>('DeviceLinked');

/** Id of the user's country of residence. */
export const ResidenceKey = new ServiceKey<() => number | undefined>('Residence');

export const platform: Feature = {
  name: 'Platform',
  register(container) {
    const loggers = container.get(Loggers);
    // The first page replaces the address.
    const campaign = campaignIn(location.search);

    container.singleton(
      BrokerApi,
      () =>
        new BrokerApi({
          own: container.get(AppConfiguration).apiModel,
          store: container.get(NamedStores).open('Settings'),
          log: loggers.get('core'),
        }),
    );
    container.singleton(ApiModelKey, () => container.get(BrokerApi));
    container.singleton(ErrorsReportedKey, () => container.get(ErrorReports).isUsed);
    container.singleton(TextServiceKey, () => container.get(AppConfiguration).service('texts'));

    container.singleton(
      DeviceSettings,
      () =>
        new DeviceSettings({
          store: container.get(NamedStores).open('Settings'),
          configuration: container.get(AppConfiguration),
          log: loggers.get('core'),
        }),
    );
    container.singleton(
      SettingsSync,
      () =>
        new SettingsSync({
          settings: container.get(DeviceSettings),
          api: container.get(BrokerApi),
          store: container.get(NamedStores).open('Settings'),
          client: container.get(HttpClient),
          hasUser: () => container.get(DeviceLinkedKey)(),
          log: loggers.get('core'),
        }),
    );

    container.asyncSingleton(ThemeSetting, async () => {
      const settings = container.get(DeviceSettings);
      await settings.ready;
      const setting = new ThemeSetting(settings, matchMedia('(prefers-color-scheme: dark)'));
      setting.theme.subscribe(showTheme);
      settings.theme.subscribe(keepFirstTheme);
      return setting;
    });

    container.singleton(
      RemoteConfiguration,
      () =>
        new RemoteConfiguration({
          client: container.get(HttpClient),
          country: () => {
            const id = container.get(ResidenceKey)();
            return (id !== undefined && container.get(Countries).byId(id)?.shortCode) || '';
          },
          log: loggers.get('serviceRemoteConfig'),
        }),
    );

    container.singleton(
      Countries,
      () =>
        new Countries({
          client: container.get(HttpClient),
          store: container.get(NamedStores).open('Country'),
          shipped: async () => (await import('../../assets/countries.json')).default,
          prohibited: () => container.get(RemoteConfiguration).list('prohibited_country_list'),
          deviceLanguage: navigator.language,
          log: loggers.get('serviceCounrtyGuess'),
        }),
    );

    container.singleton(Analytics, () => {
      const log = loggers.get('serviceAnalytics');
      const address = container.get(AppConfiguration).service('analytics');
      const analytics = new Analytics({
        adapters: createAdapters(address, container.get(ErrorReports), log),
        store: container.get(NamedStores).open('AnalyticsStorage'),
        campaign,
        findAttribution: async () => (address ? (await fetchOutside(`${address}/attribution`)).json() : {}),
        log,
      });
      void analytics.start();
      return analytics;
    });
  },

  whenStarted: (container) => container.get(SettingsSync).run(),
  // Otherwise the browser may delete the session when space runs short. A refusal changes nothing. Firefox would ask the user each time.
  whenAuthorized: () => {
    if (!navigator.userAgent.includes('Firefox/')) navigator.storage?.persist?.().catch(() => undefined);
  },
  // A sign-in may take a while: its first page should know the latest configuration.
  whenLocked: (container) => container.get(RemoteConfiguration).ask(),
  whenResumed: (container) => container.get(RemoteConfiguration).ask(),
  whenSignedOut: [
    async (container) => {
      const settings = container.get(DeviceSettings);
      if (!(await settings.forgetUser())) return;
      const { value: own } = settings.language;
      await container.get(LocaleChoice).setLocale((own && readStoredLocale(own)) || localeForDevice(navigator.language));
    },
  ],
  whenOnline(container) {
    void container.get(RemoteConfiguration).ask();
    void container.get(SettingsSync).run();
    const countries = container.get(Countries);
    if (countries.isMissing$.value) countries.load().catch(() => undefined);
  },
};
