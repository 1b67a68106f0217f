import type { Container } from '../core/container';
import { Loggers } from '../core/logging/loggers';
import { DeviceSettings } from '../platform/settings/deviceSettings';
import { HttpClient } from '../backend/http/client';
import { SecureStore } from '../backend/storage/secureStore';
import { TokenProviderKey } from '../backend/http/tokenProvider';
import { UserService } from './model/userService';
import { AccessLock } from './model/accessLock';
import { Biometrics } from './model/biometrics';
import { CodeStore } from './model/codeStore';
import { AuthService } from './model/authService';
import { LoginInputCache } from './login/loginInputCache';
import { PasswordRequests } from './password/passwordRequests';
import { SecretStore } from './model/secretStore';
import { SessionRequests } from './model/sessionRequests';
import { SessionTabs } from './model/sessionTabs';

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
