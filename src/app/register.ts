import configuration from '../../assets/config/app_config.json';
import { ApiModelKey } from '../backend/apiModel';
import { HttpClient } from '../backend/client';
import { NamedStores } from '../backend/storage/namedStores';
import { UserService } from '../profile/userService';
import { Analytics } from './analytics/analytics';
import { StandIn } from './analytics/standIn';
import { AppConfiguration } from './configuration/appConfiguration';
import { RemoteConfiguration } from './configuration/remoteConfiguration';
import type { Container } from './core/container';
import { Loggers } from './core/logging/loggers';
import { Countries } from './countries';
import { ErrorReports } from './error/errorReports';
import { DeviceSettings } from './settings/deviceSettings';
import { UpdateCheck } from './update/updateCheck';

export function registerBase(container: Container): void {
  const loggers = container.get(Loggers);

  container.singleton(AppConfiguration, () => new AppConfiguration(configuration));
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
        country: () => container.get(UserService).user.value?.countryCode ?? '',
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

  container.singleton(ErrorReports, () => {
    const address = container.get(AppConfiguration).service('errors');
    const headers = { 'Content-Type': 'application/json' };
    const send = (report: unknown) =>
      // A report about a lost report would never end.
      fetch(address, { method: 'POST', headers, body: JSON.stringify(report), keepalive: true }).catch(() => undefined);
    return new ErrorReports({ send: address ? send : () => undefined, share: 1 });
  });

  container.singleton(Analytics, () => {
    const log = loggers.get('serviceAnalytics');
    const address = container.get(AppConfiguration).service('analytics');
    return new Analytics({
      adapters: address ? [new StandIn(address, (...request) => fetch(...request), log), container.get(ErrorReports)] : [],
      store: container.get(NamedStores).open('AnalyticsStorage'),
      findAttribution: async () => (await fetch(`${address}/attribution`)).json(),
      log,
    });
  });
}
