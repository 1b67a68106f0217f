import type { Container } from '../app/core/container';
import { Loggers } from '../app/core/logging/loggers';
import { DeviceSettings } from '../app/settings/deviceSettings';
import { HttpClient } from '../backend/client';
import { SecureStore } from '../backend/storage/secureStore';
import { TokenProviderKey } from '../backend/tokenProvider';
import { UserService } from '../profile/userService';
import { AccessLock } from './accessCode/accessLock';
import { Biometrics } from './accessCode/biometrics';
import { CodeStore } from './accessCode/codeStore';
import { AuthService } from './authService';
import { LoginInputCache } from './login/loginInputCache';
import { PasswordRequests } from './password/requests';
import { SecretStore } from './secretStore';
import { SessionRequests } from './sessionRequests';
import { SessionTabs } from './sessionTabs';

export function registerBase(container: Container): void {
  container.singleton(AuthService, () => {
    const log = container.get(Loggers).get('flowAuth');
    const secrets = new SecretStore(container.get(SecureStore));
    return new AuthService({
      // The HTTP client asks this service for tokens, so it is looked up at the first call.
      requests: new SessionRequests(
        () => container.get(HttpClient),
        () => container.get(DeviceSettings).serialNumber(),
      ),
      secrets,
      lock: new AccessLock(new CodeStore(secrets), new Biometrics(secrets, log), secrets),
      tabs: new SessionTabs(),
      users: () => container.get(UserService),
      log,
    });
  });
  container.singleton(TokenProviderKey, () => container.get(AuthService));
  container.singleton(LoginInputCache, () => new LoginInputCache());
  container.singleton(PasswordRequests, () => new PasswordRequests(container.get(HttpClient)));
}
