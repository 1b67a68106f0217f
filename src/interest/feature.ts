import { HttpClient } from '../backend/http/httpClient';
import { NamedStores } from '../backend/storage/namedStores';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { RemoteConfiguration } from '../platform/configuration/remoteConfiguration';
import { InterestService } from './model/interestService';

export const interest: UserFeature = {
  name: 'Interest',
  register(container) {
    container.singleton(
      InterestService,
      () =>
        new InterestService({
          client: container.get(HttpClient),
          store: container.get(NamedStores).open('UserInterestPersistent'),
          configuration: container.get(RemoteConfiguration),
          log: container.get(Loggers).get('serviceUserInterest'),
        }),
    );
  },
};
