import type { Fetch } from '../../backend/http/createTransport';
import type { Logger } from '../../core/log/logger';
import type { AnalyticsAdapter, AnalyticsEvent, Traits } from './analyticsAdapter';

const batchDelay = 1_000;
const fullBatch = 20;

interface Waiting {
  readonly event: AnalyticsEvent;
  readonly isSecondTry: boolean;
}

/** Our own collector, which replaces the external services. Events are sent in batches; a failed batch is retried once. */
export class CollectorAdapter implements AnalyticsAdapter {
  readonly name = 'StandIn';
  readonly #address: string;
  readonly #fetch: Fetch;
  readonly #log: Logger;
  #waiting: readonly Waiting[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(address: string, fetch: Fetch, log: Logger) {
    this.#address = address;
    this.#fetch = fetch;
    this.#log = log;
  }

  start(): void {
    document.addEventListener('visibilitychange', () => document.hidden && void this.send());
  }

  event(event: AnalyticsEvent): void {
    this.#waiting = [...this.#waiting, { event, isSecondTry: false }];
    if (this.#waiting.length >= fullBatch) void this.send();
    else this.#timer ??= setTimeout(() => void this.send(), batchDelay);
  }

  async identify(traits: Traits): Promise<void> {
    await this.#post('identity', { userId: traits.id, traits });
  }

  async send(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const batch = this.#waiting;
    this.#waiting = [];
    if (batch.length === 0) return;
    try {
      await this.#post('events', { events: batch.map(({ event }) => event) });
    } catch (error) {
      const again = batch.filter(({ isSecondTry }) => !isSecondTry).map(({ event }) => ({ event, isSecondTry: true }));
      this.#waiting = [...again, ...this.#waiting];
      this.#log.exception('Events were not taken', error, this.name);
    }
  }

  async #post(path: string, body: unknown): Promise<void> {
    const headers = { 'Content-Type': 'application/json' };
    // `keepalive` lets the last batch be sent while the page closes.
    const response = await this.#fetch(`${this.#address}/${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
      keepalive: true,
    });
    // Without reading the body, the browser keeps the connection open.
    await response.text();
    if (!response.ok) throw new Error(`${path}: ${response.status}`);
  }
}
