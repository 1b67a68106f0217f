import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import type { PushToken } from '../clients/state';
import type { Store } from '../clients/store';
import type { WebPush } from './webPush';

interface PushMessage {
  readonly title: string;
  readonly body: string;
  readonly image: string | null;
  readonly 'trading-account': string | null;
  /** Shown also when no client is signed in. */
  readonly landing: boolean;
  readonly uniqueMessageId: string | null;
  readonly link: string | null;
}

/** The push service: device tokens and their topics. */
export class Pushes {
  readonly #store: Store;
  readonly #webPush: WebPush;
  readonly #listeners = new Map<string, Set<ServerResponse>>();

  constructor(store: Store, webPush: WebPush) {
    this.#store = store;
    this.#webPush = webPush;
  }

  register(serialNumber: string): PushToken {
    const known = this.#store.state.pushTokens.find((each) => each.serialNumber === serialNumber);
    if (known) {
      known.dropped = false;
      return known;
    }
    const device: PushToken = { serialNumber, token: `push-${randomUUID()}`, enabled: true, dropped: false };
    this.#store.state.pushTokens.push(device);
    return device;
  }

  find(token: string): PushToken | undefined {
    return this.#store.state.pushTokens.find((each) => each.token === token && !each.dropped);
  }

  listen(token: string, response: ServerResponse): void {
    const listeners = this.#listeners.get(token) ?? new Set();
    this.#listeners.set(token, listeners.add(response));
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' });
    response.write(':\n\n');
    const alive = setInterval(() => response.write(':\n\n'), 15_000);
    response.once('close', () => {
      clearInterval(alive);
      listeners.delete(response);
    });
  }

  send(token: string, message: Partial<PushMessage>): void {
    const device = this.find(token);
    if (!device || (!device.enabled && message.landing !== true)) return;
    for (const listener of this.#listeners.get(token) ?? []) listener.write(`event: message\ndata: ${JSON.stringify(message)}\n\n`);
    if (device.enabled) void this.#webPush.send(device, message);
  }

  /** Sends to every device linked to the client that has registered a push token. */
  sendToClient(clientId: string, message: Partial<PushMessage>): void {
    for (const device of this.#store.state.devices) {
      const token = device.properties.push_token;
      if (device.clientId === clientId && token) this.send(token, message);
    }
  }

  close(): void {
    for (const listeners of this.#listeners.values()) for (const listener of listeners) listener.end();
    this.#listeners.clear();
  }
}
