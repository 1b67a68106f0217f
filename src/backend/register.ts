import type { Container } from '../app/core/container';
import { Loggers } from '../app/core/logging/loggers';
import { ApiModelKey } from './apiModel';
import { HttpClient } from './client';
import { Connectivity } from './connectivity';
import { Domains } from './domains';
import { Endpoints } from './endpoints';
import { AcceptLanguageKey } from './interceptors/headers';
import { createPing } from './ping';
import { Database } from './storage/database';
import { NamedStores } from './storage/namedStores';
import { SecureStore } from './storage/secureStore';
import { TokenProviderKey } from './tokenProvider';
import { createTransport } from './transport';

export function registerBase(container: Container): void {
  const log = container.get(Loggers);
  const ping = createPing((...request) => fetch(...request));

  container.singleton(NamedStores, () => new NamedStores(container.get(Database), log.get('common')));
  container.singleton(SecureStore, () => new SecureStore(container.get(Database), log.get('secureStorage')));

  container.singleton(Endpoints, () => {
    const model = container.get(ApiModelKey);
    return new Endpoints(model, new Domains(model, ping, log.get('serviceHttp')), log.get('serviceHttp'));
  });
  container.singleton(Connectivity, () => {
    const domains = container.get(ApiModelKey).domains.get('web-api') ?? [];
    const connectivity = new Connectivity(domains, ping, log.get('serviceConnectivity'));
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
        transport: createTransport((...request) => fetch(...request)),
        log: log.get('serviceHttp'),
      }),
  );
}
