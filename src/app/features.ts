import { backend } from '../backend/feature';
import { HttpClient } from '../backend/http/httpClient';
import type { Feature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { texts } from '../l10n/feature';
import { pushes } from '../notifications/push/feature';
import { platform } from '../platform/feature';
import { session } from '../session/feature';
import { EarlyStart } from './entrance/earlyStart';
import { RequiredUpdate } from './update/requiredUpdate';

const shell: Feature = {
  name: 'App',
  register(container) {
    container.singleton(EarlyStart, () => new EarlyStart());
    container.singleton(RequiredUpdate, () => new RequiredUpdate(container.get(HttpClient), container.get(Loggers).get('flowUpdate')));
  },
};

/** Those that the app starts with. What only a signed-in client needs stands in `clientFeatures`. */
export const features: readonly Feature[] = [backend, platform, texts, session, pushes, shell];
