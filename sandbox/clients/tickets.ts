import { randomUUID } from 'node:crypto';
import type { Clock } from '../clock';

/** Short-lived tickets that identify a client to one page, which has no access token. */
export class Tickets {
  readonly #clock: Clock;
  readonly #tickets = new Map<string, { clientId: string; page: string; expires: number }>();

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  give(clientId: string, page: string): string {
    const now = this.#clock.now();
    for (const [ticket, { expires }] of this.#tickets) if (expires <= now) this.#tickets.delete(ticket);
    const ticket = `k-${randomUUID()}`;
    this.#tickets.set(ticket, { clientId, page, expires: now + 10 * 60_000 });
    return ticket;
  }

  clientOf(ticket: string, page: string): string | undefined {
    const found = this.#tickets.get(ticket);
    return found?.page === page && found.expires > this.#clock.now() ? found.clientId : undefined;
  }

  clear(): void {
    this.#tickets.clear();
  }
}
