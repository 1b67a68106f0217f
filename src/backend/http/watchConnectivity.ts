import type { Logger } from '../../core/log/logger';
import { CallFailure } from './callFailure';
import type { Interceptor } from './chain';
import type { Connectivity } from './connectivity';
import type { Endpoints } from './endpoints';
import { NetworkUnavailableFailure } from './failures';

const tag = 'RestConnectivityInterceptorIO';

/**
 * Rejects calls while the device is offline, and finds out whether a failed one met a lost connection, a slow broker or a
 * dead domain.
 */
export const watchConnectivity = (
  connectivity: Pick<Connectivity, 'isOnline$' | 'check'>,
  { lookAgain }: Pick<Endpoints, 'lookAgain'>,
  log: Logger,
): Interceptor => ({
  async onRequest() {
    if (!connectivity.isOnline$.value) log.info('Doublecheck internet connection.', tag);
    if (connectivity.isOnline$.value || (await connectivity.check())) {
      log.debug('Proceed request normally.', tag);
      return undefined;
    }
    log.info('No internet connection. Reject request.', tag);
    throw new NetworkUnavailableFailure();
  },

  async onFailure(failure) {
    if (!(failure instanceof CallFailure) || (failure.kind !== 'timeout' && failure.kind !== 'network')) throw failure;
    log.info('Check internet connection.', tag);
    const [isOnline] = await Promise.all([connectivity.check(), lookAgain()]);
    if (isOnline) {
      log.debug('Proceed error normally.', tag);
      throw failure;
    }
    log.info('No internet connection. Reject with No internet exception.', tag);
    throw new NetworkUnavailableFailure(failure);
  },
});
