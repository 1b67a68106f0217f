import { Clients } from './clients/clients';
import { Codes } from './clients/codes';
import { RateLimit } from './clients/rateLimit';
import { seedState } from './clients/seed';
import { Sessions } from './clients/sessions';
import type { Client } from './clients/state';
import { Store } from './clients/store';
import { Tickets } from './clients/tickets';
import type { Clock } from './clock';
import { RequestLog } from './console/requestLog';
import { Faults } from './faults';
import { Market } from './market/market';
import type { SandboxSettings } from './settings';

/** Everything the sandbox plays, put together once for each server. */
export class World {
  readonly settings: SandboxSettings;
  readonly log: RequestLog;
  /** What the stand-ins for outside services received, oldest first. */
  received: { events: object[]; identities: object[]; errors: object[] } = { events: [], identities: [], errors: [] };
  readonly clock: Clock;
  readonly faults: Faults;
  readonly market: Market;
  readonly store: Store;
  readonly clients: Clients;
  readonly sessions: Sessions;
  readonly codes: Codes;
  readonly tickets: Tickets;
  readonly limits: { readonly passwords: RateLimit; readonly codes: RateLimit };

  constructor(settings: SandboxSettings, clock: Clock) {
    this.settings = settings;
    this.clock = clock;
    this.log = new RequestLog(clock);
    this.faults = new Faults(clock);
    this.market = new Market(settings, clock, this.faults);
    this.store = new Store(seedState(clock.now()));
    this.clients = new Clients(this.store);
    this.sessions = new Sessions(this.store, clock);
    this.codes = new Codes(this.store, clock);
    this.tickets = new Tickets(clock);
    this.limits = { passwords: new RateLimit(10, clock), codes: new RateLimit(5, clock) };
  }

  /** The signed-in client an access token speaks for. */
  readonly clientOf = (token: string | undefined): Client | undefined => this.clients.byId(this.sessions.check(token)?.clientId);

  /** For a second after a registration the new client is not known everywhere yet. */
  readonly isNew = (client: Client): boolean => this.clock.now() - client.registered < 1000;
}
