import { Clients } from './clients/clients';
import { Codes } from './clients/codes';
import { Inspections } from './clients/inspections';
import { Money } from './clients/money';
import { Notifier } from './clients/notifier';
import { RateLimit } from './clients/rateLimit';
import { Schedule } from './clients/schedule';
import { seedState } from './clients/seed';
import { Sessions } from './clients/sessions';
import type { Client, State } from './clients/state';
import { Store } from './clients/store';
import { Tickets } from './clients/tickets';
import { Verification } from './clients/verification';
import type { Clock } from './clock';
import { RequestLog } from './console/requestLog';
import { Faults } from './faults';
import { Market } from './market/market';
import type { Broker } from './otherBroker';
import { PaymentService } from './outside/paymentService';
import { Pushes } from './outside/pushes';
import { Received } from './outside/received';
import { type SendWebPush, WebPush } from './outside/webPush';
import type { SandboxSettings } from './settings';

/** All parts of the simulated broker, created once per server. */
export class World {
  readonly settings: SandboxSettings;
  readonly clock: Clock;
  readonly faults: Faults;
  readonly market: Market;
  readonly store: Store;
  readonly clients: Clients;
  readonly sessions: Sessions;
  readonly codes: Codes;
  readonly tickets: Tickets;
  readonly limits: { readonly passwords: RateLimit; readonly codes: RateLimit };
  readonly pushes: Pushes;
  readonly notifier: Notifier;
  readonly schedule: Schedule;
  readonly verification: Verification;
  readonly money: Money;
  readonly inspections: Inspections;
  readonly paymentService = new PaymentService();
  readonly received = new Received();
  readonly log: RequestLog;

  constructor(settings: SandboxSettings, clock: Clock, broker?: Pick<Broker, 'instruments' | 'accounts'>, sendWebPush?: SendWebPush) {
    this.settings = settings;
    this.clock = clock;
    this.faults = new Faults(clock);
    this.market = new Market(settings, clock, this.faults, broker?.instruments, broker?.accounts);
    this.store = new Store(seedState(clock.now(), this.market));
    this.clients = new Clients(this.store);
    this.sessions = new Sessions(this.store, clock);
    this.codes = new Codes(this.store, clock);
    this.tickets = new Tickets(clock);
    this.limits = { passwords: new RateLimit(clock, { aMinute: 10 }), codes: new RateLimit(clock, { aMinute: 5, aDay: 10 }) };
    this.pushes = new Pushes(this.store, new WebPush(this.store, this.received, sendWebPush));
    this.notifier = new Notifier(this.store, clock, this.pushes);
    this.schedule = new Schedule(this.store, clock, settings);
    this.verification = new Verification(this.schedule, this.notifier);
    this.money = new Money(this);
    this.inspections = new Inspections(this);
    this.log = new RequestLog(clock);
    this.market.events.on('trading', this.notifier.notifyTrading);
  }

  /** The signed-in client that owns an access token. */
  readonly clientOf = (token: string | undefined): Client | undefined => this.clients.byId(this.sessions.check(token)?.clientId);

  /** New clients are not known everywhere for a second, like at the real broker. */
  readonly isNew = (client: Client): boolean => this.clock.now() - client.registered < 1000;

  /** Processes everything that is due. */
  readonly catchUp = (): void => {
    this.money.settle();
    for (const step of this.schedule.takeDue()) {
      const client = step.kind === 'client' ? this.clients.byId(step.id) : undefined;
      const movement = step.kind === 'movement' ? this.money.find(step.id) : undefined;
      if (client && step.kind === 'client') this.verification.set(client, step.field, step.status);
      if (movement) this.money.advance(movement, step.status, step.at);
      this.money.settle();
    }
  };

  /** Restores the seed data. */
  reset(seed?: number): void {
    this.market.reset(seed);
    this.store.state = seedState(this.clock.now(), this.market);
    this.faults.clear();
    this.tickets.clear();
    this.limits.codes.clear();
    this.limits.passwords.clear();
    this.pushes.close();
    this.received.clear();
  }

  save(): Saved {
    this.catchUp();
    return { clients: this.store.state, market: this.market.save() };
  }

  load({ clients, market }: Saved): void {
    this.market.load(market);
    // Fields that an older saved state lacks start with their seed data.
    this.store.state = { ...seedState(this.clock.now(), this.market), ...clients };
  }
}

export interface Saved {
  readonly clients: State;
  readonly market: unknown;
}
