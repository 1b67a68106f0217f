import { randomUUID } from 'node:crypto';
import type { Clock } from '../clock';

const lifetime = 30_000;

interface Ticket {
  readonly path: string;
  readonly until: number;
}

/** Single-use connection tokens, bound to one hub and a short lifetime. */
export class ConnectionTokens {
  readonly #clock: Clock;
  readonly #tickets = new Map<string, Ticket>();

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  issue(path: string): string {
    const now = this.#clock.now();
    for (const [token, { until }] of this.#tickets) if (until < now) this.#tickets.delete(token);
    const token = `ct-${randomUUID()}`;
    this.#tickets.set(token, { path, until: now + lifetime });
    return token;
  }

  take(token: string, path: string): boolean {
    const ticket = this.#tickets.get(token);
    this.#tickets.delete(token);
    return ticket?.path === path && ticket.until >= this.#clock.now();
  }
}
