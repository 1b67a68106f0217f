import { concatMap, distinctUntilChanged, filter, takeWhile } from 'rxjs';
import { type StoredSubscription, storedSubscription } from '../../backend/storage/storedEntries';
import { delay } from '../../core/async/delay';
import { retry } from '../../core/async/retry';
import { fromBase64, toBase64 } from '../../core/base64';
import type { Logger } from '../../core/log/logger';
import type { DeviceSettings } from '../../platform/settings/deviceSettings';
import type { systemNotifications } from '../../platform/systemNotifications';
import type { PushGateway } from './pushGateway';
import type { PushTransport } from './pushTransport';

interface Parts {
  readonly gateway: PushGateway;
  readonly transport: PushTransport['name'];
  readonly permission: (typeof systemNotifications)['answer'];
  readonly settings: Pick<DeviceSettings, 'keep'>;
  readonly log: Logger;
}

const tag = 'WebPush';
/** Milliseconds. Some browsers cannot reach their push service, so there is an end; the next start tries again. */
const retryDelays = [10_000, 60_000, 600_000];
/** Milliseconds. Browsers end a subscription without a network, but some wait for one before they confirm it. */
const longestEnd = 2_000;

/** Receives messages while the app is closed, through the push service of the browser. */
export class WebPush {
  readonly #parts: Parts;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Subscribes whenever the user allows notifications: a browser ends the subscription when they are forbidden. */
  open(serialNumber: string, isCancelled: () => boolean): void {
    const { permission, log } = this.#parts;
    const subscribeOrLog = (): Promise<void> =>
      retry(() => this.#openOnce(serialNumber, isCancelled), { delays: retryDelays, until: isCancelled }).catch((error: unknown) =>
        log.exception('No messages arrive while the app is closed', error, tag),
      );
    permission
      .pipe(
        distinctUntilChanged(),
        filter((answer) => answer === 'granted'),
        takeWhile(() => !isCancelled()),
        concatMap(subscribeOrLog),
      )
      .subscribe();
  }

  /** Never rejects. */
  async close(): Promise<void> {
    const { settings, log } = this.#parts;
    await settings.keep({ [storedSubscription.key]: undefined });
    const end = async (): Promise<void> => {
      const registration = await navigator.serviceWorker?.getRegistration();
      await (await registration?.pushManager?.getSubscription())?.unsubscribe();
    };
    await Promise.race([end(), delay(longestEnd)]).catch((error: unknown) => log.exception('The subscription stays', error, tag));
  }

  async #openOnce(serialNumber: string, isCancelled: () => boolean): Promise<void> {
    const { gateway, transport, settings } = this.#parts;
    if (isCancelled() || !('PushManager' in window)) return;
    const publicKey = await gateway.publicKey();
    if (publicKey === undefined) return;
    const subscription = await subscribe(publicKey);
    if (isCancelled()) return;
    const stored: StoredSubscription = { url: gateway.tokens, publicKey, transport, serialNumber };
    await settings.keep({ [storedSubscription.key]: stored });
    await gateway.register(transport, serialNumber, subscription);
  }
}

async function subscribe(publicKey: string): Promise<PushSubscription> {
  const { pushManager } = await navigator.serviceWorker.ready;
  const applicationServerKey = fromBase64(publicKey);
  const present = await pushManager.getSubscription();
  const key = present?.options.applicationServerKey;
  if (present && key && toBase64(new Uint8Array(key)) === toBase64(applicationServerKey)) return present;
  // The broker has a new key, and browsers allow only one.
  await present?.unsubscribe();
  return pushManager.subscribe({ userVisibleOnly: true, applicationServerKey });
}
