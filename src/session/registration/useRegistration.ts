import { HttpClient } from '../../backend/http/httpClient';
import { NamedStores } from '../../backend/storage/namedStores';
import { Loggers } from '../../core/log/loggers';
import { useService } from '../../core/services';
import { Analytics } from '../../platform/analytics/analytics';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { AuthService } from '../model/authService';
import { CurrentRegistration } from './model/currentRegistration';
import { Registration } from './model/registration';
import { registrationDraft } from './model/registrationDraft';
import { RegistrationRequests } from './model/registrationRequests';

/** The registration that all its pages share. The first one creates it. */
export function useRegistration(): Registration {
  const current = useService(CurrentRegistration);
  const client = useService(HttpClient);
  const session = useService(AuthService);
  const analytics = useService(Analytics);
  const stores = useService(NamedStores);
  const configuration = useService(AppConfiguration);
  const loggers = useService(Loggers);
  current.registration ??= new Registration({
    requests: new RegistrationRequests(client),
    session,
    analytics,
    preferences: stores.open('preferences'),
    draft: registrationDraft,
    sourcePage: configuration.service('leadSource'),
    log: loggers.get('flowRegistration'),
  });
  return current.registration;
}
