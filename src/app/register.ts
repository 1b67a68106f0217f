import { ApiModelKey } from '../backend/http/apiModel';
import { HttpClient } from '../backend/http/client';
import { fetchOutside } from '../backend/http/fetchOutside';
import { NamedStores } from '../backend/storage/namedStores';
import { Texts } from '../l10n/texts';
import { UserService } from '../session/model/userService';
import { Analytics } from '../platform/analytics/analytics';
import { createAdapters } from '../platform/analytics/createAdapters';
import { AppConfiguration } from '../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../platform/configuration/remoteConfiguration';
import type { Container } from '../core/container';
import { Loggers } from '../core/logging/loggers';
import { Countries } from '../platform/countries/countries';
import { ErrorReports } from '../platform/errorReports/errorReports';
import { DeviceSettings } from '../platform/settings/deviceSettings';
import { UpdateCheck } from './update/requiredUpdate';

export function registerBase(container: Container): void {
  const loggers = container.get(Loggers);

  container.singleton(ApiModelKey, () => container.get(AppConfiguration).apiModel);

  container.singleton(
    DeviceSettings,
    () =>
      new DeviceSettings({
        store: container.get(NamedStores).open('Settings'),
        client: () => container.get(HttpClient),
        configuration: container.get(AppConfiguration),
        log: loggers.get('core'),
      }),
  );

  container.singleton(
    RemoteConfiguration,
    () =>
      new RemoteConfiguration({
        client: container.get(HttpClient),
        country: () => {
          const user = container.get(UserService).user.value;
          return (user && container.get(Countries).byId(user.countryId)?.shortCode) ?? '';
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

  container.singleton(UpdateCheck, () => new UpdateCheck(container.get(HttpClient), loggers.get('flowUpdate')));

  container.singleton(Analytics, () => {
    const log = loggers.get('serviceAnalytics');
    const address = container.get(AppConfiguration).service('analytics');
    const analytics = new Analytics({
      adapters: createAdapters(address, container.get(ErrorReports), log),
      store: container.get(NamedStores).open('AnalyticsStorage'),
      findAttribution: async () => (address ? (await fetchOutside(`${address}/attribution`)).json() : {}),
      log,
    });
    void analytics.start();
    analytics.follow(container.get(UserService).user);
    return analytics;
  });
}

/** What pages want soon after the sign-in, fetched ahead of them. */
export function registerUser(container: Container): void {
  void container.get(Texts).prepare();
  container
    .get(Countries)
    .load()
    .catch(() => undefined);
}
