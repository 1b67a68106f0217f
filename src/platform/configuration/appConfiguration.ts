import type { ApiModel } from '../../backend/http/apiModel';
import { urlOf } from '../../core/routing/urlOf';
import { optional, requiredMap } from '../../core/wire/json';
import { readApiModel } from './readApiModel';

const services = [
  'texts',
  'analytics',
  'errors',
  'push',
  'identity',
  'chat',
  'chatLicence',
  'messaging',
  'interestSite',
  'leadSource',
  'mt4Store',
  'articlePlaceholder',
] as const;

type OutsideService = (typeof services)[number];

/** The other services belong to other companies. */
const ownSites = ['interestSite', 'leadSource'] as const;

/** Build configuration from `assets/config/app_config.json`. */
export class AppConfiguration {
  /** Milliseconds between two messages of a subscription. */
  readonly quotePeriod: number;
  readonly orderPeriod: number;
  readonly apiModel: ApiModel;
  readonly #services: Readonly<Record<string, string>>;

  constructor(json: unknown) {
    const source = optional(json, 'map', 'AppConfiguration') ?? {};
    this.quotePeriod = optional(source.default_quote_subscribe_period, 'int') ?? 500;
    this.orderPeriod = optional(source.default_order_subscribe_period, 'int') ?? 500;
    this.apiModel = readApiModel(source.apiModel);
    this.#services = requiredMap(source.services ?? {}, (value) => optional(value, 'string') ?? '');
  }

  /** Address or licence of an external service; `''` if this build has none. */
  service(name: OutsideService): string {
    return this.#services[name] ?? '';
  }

  /** Whether an address is on one of the broker's own sites. `appOrigin` completes the configured addresses without a host. */
  isOwnSite(address: string, appOrigin: string): boolean {
    const own = [...ownSites.map((name) => this.service(name)), ...(this.apiModel.domains.get('web-api') ?? [])];
    const origins = [appOrigin, ...own.filter(Boolean).map((site) => urlOf(site, appOrigin)?.origin)];
    const url = urlOf(address);
    return url !== undefined && /^https?:$/.test(url.protocol) && origins.includes(url.origin);
  }
}
