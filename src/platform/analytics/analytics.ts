import { distinctUntilChanged, type Observable } from 'rxjs';
import type { NamedStore } from '../../backend/storage/namedStores';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { required, requiredMap } from '../../core/wire/json';
import type { AnalyticsAdapter, Installation, Parameters } from './analyticsAdapter';

type EventParameters = Readonly<Record<string, string | number | null | undefined>>;

interface Parts {
  /** Adapters in the order in which they are called; none disables analytics. */
  readonly adapters: readonly (AnalyticsAdapter | Promise<AnalyticsAdapter>)[];
  readonly store: NamedStore;
  /** The campaign in the address with which the app was opened. */
  readonly campaign: Attribution;
  /** Attribution of this installation, if the address named none; requested once. */
  readonly findAttribution: () => Promise<unknown>;
  readonly log: Logger;
}

/** Personal data that analytics services get. */
interface AnalyticsUser {
  readonly id: string;
  readonly email?: string | undefined;
  readonly accountModeId?: string | number | undefined;
  readonly fullName?: string | undefined;
  readonly phone?: string | undefined;
  readonly countryId?: number | undefined;
}

export type Attribution = Readonly<Record<string, string>>;

const tag = 'AnalyticService';
const readAttribution = (value: unknown): Attribution => requiredMap(value, (item) => required(item, 'string'));

const isEmpty = (attribution: Attribution): boolean => Object.keys(attribution).length === 0;

const isGiven = (entry: [string, string | number | null | undefined]): entry is [string, string | number] =>
  entry[1] !== undefined && entry[1] !== null && entry[1] !== '';

const given = (values: EventParameters): Parameters => Object.fromEntries(Object.entries(values).filter(isGiven));

/** Sends usage events to analytics services. Never throws and never blocks. */
export class Analytics {
  readonly #parts: Parts;
  readonly #installation: Promise<Installation>;
  #userId: string | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#installation = this.#findInstallation();
  }

  /** Called once at the start. */
  async start(): Promise<void> {
    const { store, log } = this.#parts;
    // Leads need the campaign even if there is no service, or before one has loaded.
    const isFirst = await this.#keepCampaign();
    const installation = await this.#installation;
    await this.#forEachAdapter((adapter) => adapter.start?.(installation));
    try {
      if (isFirst) {
        this.logEvent('first_start');
        const campaign = await this.attribution();
        if (!isEmpty(campaign)) this.logEvent('conversion_data', campaign);
        await store.write('firstStart', false);
      }
      await this.#attribute();
    } catch (error) {
      log.exception('The start was not completed', error, tag);
    }
  }

  logEvent(name: string, parameters: EventParameters = {}): void {
    if (this.#parts.adapters.length === 0) return;
    const time = new Date();
    void this.origin().then((origin) =>
      this.#forEachAdapter((adapter) => adapter.event({ name, time, parameters: { ...given(parameters), ...origin } })),
    );
  }

  /** Identifies the installation and the user. Attached to every event and to new leads. */
  async origin(): Promise<Parameters> {
    const userId = this.#userId;
    const { installId, anonymousId } = await this.#installation;
    return given({
      advertisingId: '00000000-0000-0000-0000-000000000000',
      appsFlyerId: installId,
      deviceType: 'android',
      getAnonymousId: anonymousId,
      userId,
    });
  }

  /** Identifies each new user, and forgets them at sign-out. */
  follow(user: Observable<AnalyticsUser | undefined>): void {
    user.pipe(distinctUntilChanged((a, b) => a?.id === b?.id)).subscribe((each) => (each ? this.identify(each) : this.forget()));
  }

  identify({ id, email, accountModeId, fullName, phone, countryId }: AnalyticsUser): void {
    this.#userId = id;
    const traits = { ...given({ email, accountModeId, fullName, phone, countryId }), id };
    void this.#forEachAdapter((adapter) => adapter.identify(traits));
  }

  /** Later events are anonymous. */
  forget(): void {
    if (this.#userId === undefined) return;
    this.#userId = undefined;
    void this.#forEachAdapter((adapter) => adapter.forget?.());
  }

  /** Where this installation came from, if known. */
  async attribution(): Promise<Attribution> {
    return (await this.#parts.store.read('conversionData', readAttribution).catch(() => undefined)) ?? {};
  }

  /** Returns whether the first start is not completed yet. Campaigns of later starts do not count. */
  async #keepCampaign(): Promise<boolean> {
    const { campaign, store, log } = this.#parts;
    try {
      if ((await store.read('firstStart', (value) => required(value, 'bool'))) === false) return false;
      if (!isEmpty(campaign) && isEmpty(await this.attribution())) await store.write('conversionData', campaign);
      return true;
    } catch (error) {
      log.exception('The campaign cannot be kept', error, tag);
      return false;
    }
  }

  async #attribute(): Promise<void> {
    const { store, findAttribution } = this.#parts;
    if (await store.read('conversionData', readAttribution)) return;
    const found = readAttribution(await findAttribution());
    if (isEmpty(found)) return;
    await store.write('conversionData', found);
    this.logEvent('conversion_data', found);
  }

  async #findInstallation(): Promise<Installation> {
    const find = async (key: string): Promise<string> => {
      const fresh = randomId();
      return String(await this.#parts.store.readOrMake(key, fresh).catch(() => fresh));
    };
    const [installId, anonymousId] = await Promise.all([find('installId'), find('anonymousId')]);
    return { installId, anonymousId };
  }

  /** A failing service does not affect the next one. */
  async #forEachAdapter(work: (adapter: AnalyticsAdapter) => void | Promise<void>): Promise<void> {
    for (const adapter of this.#parts.adapters) {
      try {
        await work(await adapter);
      } catch (error) {
        this.#parts.log.exception('A service did not take it', error, tag);
      }
    }
  }
}
