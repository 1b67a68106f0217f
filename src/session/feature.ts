import { filter, skip } from 'rxjs';
import { HttpClient } from '../backend/http/httpClient';
import { TokenProviderKey } from '../backend/http/tokenProvider';
import { NamedStores } from '../backend/storage/namedStores';
import { SecureStore } from '../backend/storage/secureStore';
import type { Feature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { SignOutHooks } from '../core/signOutHooks';
import { Analytics } from '../platform/analytics/analytics';
import { DeviceLinkedKey, ResidenceKey } from '../platform/feature';
import { DeviceSettings } from '../platform/settings/deviceSettings';
import { SettingsSync } from '../platform/settings/settingsSync';
import { LoginInputCache } from './login/loginInputCache';
import { AccessCodeAttempts } from './model/accessCodeAttempts';
import { AccessCodeStore } from './model/accessCodeStore';
import { AccessLock } from './model/accessLock';
import { AuthService } from './model/authService';
import { Biometrics } from './model/biometrics';
import { SecretStore } from './model/secretStore';
import { SessionRequests } from './model/sessionRequests';
import { SessionTabs } from './model/sessionTabs';
import { UserService } from './model/userService';
import { CurrentRegistration } from './registration/model/currentRegistration';

export const session: Feature = {
  name: 'Session',
  register(container) {
    const loggers = container.get(Loggers);

    /** Lives as long as the app, because the user is loaded before the app opens. The session clears it at sign-out. */
    container.singleton(UserService, () => {
      const store = container.get(NamedStores).open('UserStorage');
      return new UserService(container.get(HttpClient), store, loggers.get('serviceUser'));
    });
    container.singleton(ResidenceKey, () => () => container.get(UserService).user.value?.countryId);

    container.singleton(AuthService, () => {
      const log = loggers.get('flowAuth');
      const device = container.get(SecureStore);
      const secrets = new SecretStore(device, loggers.get('secureStorage'));
      const tabs = new SessionTabs();
      return new AuthService({
        // Looked up on the first call, because the HTTP client gets its tokens from this service.
        requests: new SessionRequests(
          () => container.get(HttpClient),
          () => container.get(DeviceSettings).serialNumber(),
        ),
        secrets,
        lock: new AccessLock(
          new AccessCodeStore(secrets, device),
          new AccessCodeAttempts(secrets),
          new Biometrics(secrets, device, log),
          secrets,
          tabs,
        ),
        tabs,
        users: () => container.get(UserService),
        signOutHooks: container.get(SignOutHooks),
        log,
      });
    });
    container.singleton(TokenProviderKey, () => container.get(AuthService));
    container.singleton(DeviceLinkedKey, () => () => container.get(AuthService).isDeviceLinked$.value);

    container.singleton(LoginInputCache, () => new LoginInputCache());
    container.singleton(CurrentRegistration, () => new CurrentRegistration());
  },

  whenStarted(container) {
    container.get(Analytics).follow(container.get(UserService).user);
    const { ready, isDeviceLinked$ } = container.get(AuthService);
    // The broker has just learned whose device this is, and may know settings that this user changed on another one.
    void ready.then(() => isDeviceLinked$.pipe(skip(1), filter(Boolean)).subscribe(() => void container.get(SettingsSync).run()));
  },
  whenSignedOut: [(container) => container.get(LoginInputCache).clear(), (container) => container.get(CurrentRegistration).forget()],
};
