import type { Feature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { ApiModelKey } from './http/apiModel';
import { Connectivity } from './http/connectivity';
import { createPing, createReach } from './http/createPing';
import { createTransport } from './http/createTransport';
import { Domains } from './http/domains';
import { Endpoints } from './http/endpoints';
import { AcceptLanguageKey } from './http/headers';
import { HttpClient } from './http/httpClient';
import { TokenProviderKey } from './http/tokenProvider';
import { Database } from './storage/database';
import { NamedStores } from './storage/namedStores';
import { SecureStore } from './storage/secureStore';

export const backend: Feature = {
  name: 'Backend',
  register(container) {
    const log = container.get(Loggers);
    const ping = createPing((...request) => fetch(...request));

    container.singleton(NamedStores, () => new NamedStores(container.get(Database), log.get('common')));
    container.singleton(SecureStore, () => new SecureStore(container.get(Database), log.get('secureStorage')));

    container.singleton(Endpoints, () => {
      const model = container.get(ApiModelKey);
      return new Endpoints(model, new Domains(model, ping, log.get('serviceHttp')), log.get('serviceHttp'));
    });
    container.singleton(Connectivity, () => {
      const reach = createReach((...request) => fetch(...request));
      // All calls depend on this area, which provides their tokens.
      const hosts = () => container.get(Endpoints).hosts('auth');
      const connectivity = new Connectivity(hosts, reach, log.get('serviceConnectivity'));
      connectivity.listen();
      return connectivity;
    });
    container.singleton(
      HttpClient,
      () =>
        new HttpClient({
          endpoints: container.get(Endpoints),
          connectivity: container.get(Connectivity),
          tokenProvider: () => container.get(TokenProviderKey),
          language: container.get(AcceptLanguageKey),
          transport: createTransport(
            (...request) => fetch(...request),
            // Loaded with the first picture: the start page has no room for it.
            async (upload) => (await import('./http/uploadForm')).uploadForm(upload),
          ),
          log: log.get('serviceHttp'),
        }),
    );
  },
  whenSignedOut: [(container) => container.get(HttpClient).forgetUser(), (container) => container.get(NamedStores).clearForSignOut()],
};
