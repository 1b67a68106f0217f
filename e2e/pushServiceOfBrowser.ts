import { createDecipheriv, createECDH, hkdfSync, randomBytes, randomUUID } from 'node:crypto';
import type { BrowserContext } from 'playwright-core';
import { generateRequestDetails, type PushSubscription } from 'web-push';
import type { SendWebPush } from '../sandbox/outside/webPush';

const derive = (key: Buffer, salt: Buffer, info: Buffer | string, length: number): Buffer =>
  Buffer.from(hkdfSync('sha256', key, salt, info, length));

/** Plays the push service of the browser, which tests cannot reach: accepts subscriptions, and decrypts messages as a browser does. */
export class PushServiceOfBrowser {
  /** Decrypted, oldest first. */
  readonly messages: string[] = [];
  /** The key that the page subscribed with. */
  serverKey = '';
  #subscription: PushSubscription | undefined;
  readonly #keys = createECDH('prime256v1');
  readonly #auth = randomBytes(16);

  constructor() {
    this.#keys.generateKeys();
  }

  get endpoint(): string | undefined {
    return this.#subscription?.endpoint;
  }

  subscribe(serverKey: string): PushSubscription {
    this.serverKey = serverKey;
    const keys = { p256dh: this.#keys.getPublicKey('base64url'), auth: this.#auth.toString('base64url') };
    this.#subscription = { endpoint: `https://push.example/${randomUUID()}`, keys };
    return this.#subscription;
  }

  /** Replaces the browser's own service in all pages of the context. */
  async serve(context: BrowserContext): Promise<void> {
    await context.exposeFunction('askPushService', (call: 'find' | 'end' | 'subscribe', serverKey = '') => {
      if (call === 'subscribe') this.subscribe(serverKey);
      if (call === 'end') this.#subscription = undefined;
      return this.#subscription && { json: this.#subscription, serverKey: this.serverKey };
    });
    await context.addInitScript(`{
      const call = async (...request) => {
        const found = await askPushService(...request);
        return found && {
          options: { applicationServerKey: Uint8Array.from(atob(found.serverKey), (char) => char.charCodeAt(0)).buffer },
          toJSON: () => found.json,
          unsubscribe: () => call('end'),
        };
      };
      PushManager.prototype.getSubscription = () => call('find');
      PushManager.prototype.subscribe = ({ applicationServerKey }) => call('subscribe', btoa(String.fromCharCode(...applicationServerKey)));
    }`);
  }

  readonly send = (async (subscription: PushSubscription, message?: string | Buffer | null, options?: object) => {
    const { endpoint, body, headers } = generateRequestDetails(subscription, message ?? '', options);
    const key = Buffer.from(this.serverKey, 'base64').toString('base64url');
    const statusCode = endpoint !== this.endpoint ? 410 : headers.Authorization?.endsWith(`k=${key}`) ? 201 : 403;
    if (statusCode !== 201) throw Object.assign(new Error('Refused'), { statusCode });
    this.messages.push(this.#decrypt(body));
    return { statusCode, body: '', headers: {} };
  }) satisfies SendWebPush;

  /** RFC 8291: salt, record size, length of the sender's key, that key, and one encrypted record. */
  #decrypt(body: Buffer): string {
    const [salt, senderKey, record] = [body.subarray(0, 16), body.subarray(21, 86), body.subarray(86)];
    const info = Buffer.concat([Buffer.from('WebPush: info\0'), this.#keys.getPublicKey(), senderKey]);
    const secret = derive(this.#keys.computeSecret(senderKey), this.#auth, info, 32);
    const key = derive(secret, salt, 'Content-Encoding: aes128gcm\0', 16);
    const decipher = createDecipheriv('aes-128-gcm', key, derive(secret, salt, 'Content-Encoding: nonce\0', 12));
    decipher.setAuthTag(record.subarray(-16));
    const padded = Buffer.concat([decipher.update(record.subarray(0, -16)), decipher.final()]);
    return padded.subarray(0, padded.lastIndexOf(2)).toString();
  }
}
