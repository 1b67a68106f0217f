import type { sendNotification, WebPushError } from 'web-push';
import type { PushToken } from '../clients/state';
import type { Store } from '../clients/store';
import type { Received } from './received';

export type SendWebPush = typeof sendNotification;

/** Statuses with which the browser's push service says that a subscription has ended. */
const gone: readonly unknown[] = [404, 410];

/** Reaches devices while the app is closed, through the push service of their browser. */
export class WebPush {
  readonly #store: Store;
  readonly #received: Received;
  readonly #send: SendWebPush | undefined;

  /** Without `send` the messages are only listed in the console. */
  constructor(store: Store, received: Received, send: SendWebPush | undefined) {
    this.#store = store;
    this.#received = received;
    this.#send = send;
  }

  async send(device: PushToken, message: object): Promise<void> {
    const { subscription } = device;
    if (!subscription) return;
    const status = this.#send ? await this.#statusOf(this.#send, subscription, message) : 'not sent';
    if (gone.includes(status) && device.subscription === subscription) delete device.subscription;
    this.#received.add('pushes', { status, message, subscription });
  }

  async #statusOf(send: SendWebPush, subscription: NonNullable<PushToken['subscription']>, message: object): Promise<unknown> {
    const vapidDetails = { subject: 'mailto:push@example.com', ...this.#store.state.pushKeys };
    try {
      // Phones in power-saving mode deliver only urgent messages at once. After a day a message is no news.
      const options = { vapidDetails, urgency: 'high', TTL: 86_400, timeout: 10_000 } as const;
      return (await send(subscription, JSON.stringify(message), options)).statusCode;
    } catch (error) {
      return (error as Partial<WebPushError>).statusCode ?? String(error);
    }
  }
}
