import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import { Inquiry } from '../../core/async/inquiry';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { isObject, type JsonObject, jsonDecode, required } from '../../core/wire/json';
import { type StructureKey, type SwitchKey, structures, switches, type TextKey, texts } from './remoteDefaults';

const tag = 'MobileApiRemoteConfigService';

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  /** Two-letter code; `''` while unknown. */
  readonly country: () => string;
  readonly log: Logger;
}

/** Feature switches and lists that the broker configures. */
export class RemoteConfiguration extends Inquiry {
  /** Changes with every answer that differs from the one before. Empty while the defaults apply. */
  readonly entries = new BehaviorSubject<JsonObject>({});
  readonly #parts: Parts;

  constructor(parts: Parts) {
    super();
    this.#parts = parts;
    void this.ask();
  }

  bool(key: SwitchKey): boolean {
    const value = this.#find(key, 'BOOLEAN');
    if (value === true || value === 'true') return true;
    if (value === false || value === 'false') return false;
    return this.#default(key, value, switches[key]);
  }

  text(key: TextKey): string {
    const value = this.#find(key, 'STRING');
    return typeof value === 'string' ? value : this.#default(key, value, texts[key]);
  }

  json(key: StructureKey): unknown {
    const value = this.#find(key, 'STRING');
    const content = value === '' ? undefined : jsonDecode(value);
    if (typeof content === 'object' && content !== null && Array.isArray(content) === Array.isArray(structures[key])) return content;
    // For an unreadable list the default would be wrong: it requires documents from users in certain countries.
    if (key === 'force_deposit_kyc' && value !== undefined) return [];
    // Emptied by a broker that accepts residents of all countries.
    if (key === 'prohibited_country_list' && value === '') return [];
    return this.#default(key, value, structures[key]);
  }

  /** A list of codes or ids, or one within a structure: `list('user_interest_configuration', 'countryIds')`. */
  list(key: StructureKey, member?: string): readonly string[] {
    const content = this.json(key);
    const items = member !== undefined && isObject(content) ? content[member] : content;
    return Array.isArray(items) ? items.filter((item) => typeof item === 'string' || typeof item === 'number').map(String) : [];
  }

  protected async load(): Promise<void> {
    const { client, log } = this.#parts;
    const request = { area: 'settings', path: 'application-configuration/1', bearer: 'device', isUrgent: true } as const;
    try {
      const entries = await client.send(request, (json) => required(required(json, 'map').value, 'map', tag));
      if (!isEqual(entries, this.entries.value)) this.entries.next(entries);
    } catch (error) {
      log.exception('The defaults stay', error, tag);
      throw error;
    }
  }

  #find(key: string, type: string): unknown {
    const { value: entries } = this.entries;
    const entry = Object.hasOwn(entries, key) ? entries[key] : undefined;
    if (!isObject(entry)) return undefined;
    if (entry.valueType !== type) this.#parts.log.warning(`Value type mismatch for key ${key}. ${type} is expected`, tag);
    const conditions = Array.isArray(entry.conditions) ? entry.conditions.filter(isObject) : [];
    return (conditions.find((condition) => this.#holds(condition)) ?? entry).value;
  }

  #holds({ country, platform }: JsonObject): boolean {
    const countries = jsonDecode(country);
    const isHere = country === undefined || country === null || (Array.isArray(countries) && countries.includes(this.#parts.country()));
    return isHere && (platform ?? 'android') === 'android';
  }

  #default<Value>(key: string, found: unknown, value: Value): Value {
    const what = found === undefined || found === null ? 'Missing' : 'Unreadable';
    this.#parts.log.warning(`${what} config value for key ${key}. Default will be used.`, tag);
    return value;
  }
}
