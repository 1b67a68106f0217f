import type { ApiModel } from '../../backend/http/apiModel';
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
}
