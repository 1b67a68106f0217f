import type { Fetch } from '../../backend/http/createTransport';
import { required } from '../../core/wire/json';

/** Client of the push service. */
export class PushGateway {
  readonly #address: string;
  readonly #fetch: Fetch;

  constructor(address: string, fetch: Fetch) {
    this.#address = address;
    this.#fetch = fetch;
  }

  get tokens(): string {
    return `${this.#address}/tokens`;
  }

  /** The key for subscriptions of browsers; undefined if the service sends nothing to closed apps. */
  async publicKey(): Promise<string | undefined> {
    const answer = await this.#fetch(`${this.#address}/key`);
    if (answer.status === 404) return undefined;
    return required(required(await answer.json(), 'map', 'publicKey').publicKey, 'string', 'publicKey');
  }

  /** A device always gets the same token. `subscription`: where its browser receives messages for the closed app; null = nowhere. */
  async register(transport: string, serialNumber: string, subscription?: PushSubscription | null): Promise<string> {
    const answer = await this.#send('POST', '/tokens', { transport, serialNumber, subscription });
    return required(required(await answer.json(), 'map', 'register').token, 'string', 'token');
  }

  async enable(token: string, enabled: boolean): Promise<void> {
    await this.#send('PUT', `/tokens/${encodeURIComponent(token)}`, { enabled });
  }

  async drop(token: string): Promise<void> {
    await this.#send('DELETE', `/tokens/${encodeURIComponent(token)}`);
  }

  /** Address of the message stream. */
  streamOf(token: string): string {
    return `${this.#address}/messages?token=${encodeURIComponent(token)}`;
  }

  async #send(method: string, path: string, body?: object): Promise<Response> {
    const answer = await this.#fetch(this.#address + path, {
      method,
      ...(body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }),
    });
    // Without the path: it contains the token, and the error is logged.
    if (!answer.ok) throw new Error(`The push service answers ${method} with ${answer.status}`);
    return answer;
  }
}
