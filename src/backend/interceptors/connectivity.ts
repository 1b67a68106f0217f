import type { Interceptor } from '../chain';
import { Trouble } from '../chain';
import type { Connectivity } from '../connectivity';
import { NetworkUnavailableFailure } from '../failures';

/** Refuses calls while the device is offline, and tells a lost connection from a slow broker. */
export const watchConnectivity = (connectivity: Pick<Connectivity, 'isOnline' | 'check'>): Interceptor => ({
  async onRequest() {
    if (!connectivity.isOnline.value && !(await connectivity.check())) throw new NetworkUnavailableFailure();
    return undefined;
  },

  async onFailure(failure) {
    const isLost = failure instanceof Trouble && (failure.kind === 'timeout' || failure.kind === 'network');
    if (isLost && !(await connectivity.check())) throw new NetworkUnavailableFailure(failure);
    throw failure;
  },
});
