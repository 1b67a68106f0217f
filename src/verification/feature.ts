import { HttpClient } from '../backend/http/httpClient';
import { fetchCode } from '../core/async/fetchCode';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { NavigationKey } from '../core/routing/navigation';
import { Texts } from '../l10n/texts';
import { AppConfiguration } from '../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../platform/configuration/remoteConfiguration';
import { Countries } from '../platform/countries/countries';
import { PushMessages } from '../platform/pushMessages';
import { UserService } from '../session/model/userService';
import { UnsentDocumentsKey } from './documents/unsentDocuments';
import { KYCService } from './model/kycService';

export const verification: UserFeature = {
  name: 'Verification',
  register(container) {
    container.singleton(UnsentDocumentsKey, () => new Map());
    container.singleton(
      KYCService,
      () =>
        new KYCService({
          client: container.get(HttpClient),
          users: container.get(UserService),
          countries: container.get(Countries),
          configuration: container.get(RemoteConfiguration),
          navigation: container.get(NavigationKey),
          openCheck: async (session) => {
            const { openIdentityCheck } = await fetchCode(() => import('./identity/openIdentityCheck'));
            return openIdentityCheck(container.get(Texts), container.get(AppConfiguration).service('identity'), session);
          },
          log: container.get(Loggers).get('serviceKYC'),
        }),
    );
  },
  whenStarted(container) {
    const log = container.get(Loggers).get('serviceUser');
    // The message may be about the user's status.
    container.get(PushMessages).refreshes.subscribe(() => {
      container
        .get(UserService)
        .refresh()
        .catch((error: unknown) => log.info(`The user is not refreshed: ${error}`, 'PushMessages'));
    });
  },
};
