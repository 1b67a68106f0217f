import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import type { NamedStore } from '../../backend/storage/namedStores';
import { delay } from '../../core/async/delay';
import { withTimeout } from '../../core/async/withTimeout';
import type { Logger } from '../../core/log/logger';
import { required } from '../../core/wire/json';
import { parseLocaleTag } from '../../l10n/locale';
import { countryOfPrefix, digitsIn, mainCountries } from '../../l10n/phone';
import { type Country, readCountries, writeCountries } from './country';

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly store: Pick<NamedStore, 'read' | 'write'>;
  /** The bundled list, for a first start without the broker. */
  readonly shipped: () => Promise<unknown>;
  /** ISO codes of countries whose residents the broker does not accept. */
  readonly prohibited: () => readonly string[];
  /** The second guess for the user's country, after the network's location. */
  readonly deviceLanguage: string;
  readonly log: Logger;
}

const tag = 'CounrtyGuessService';
const listTimeout = 1000;

const longestCode = 7;

/** The broker's countries, sorted by name, and a guess at the user's. */
export class Countries {
  /** Empty until `load` resolves. Includes blocked countries. */
  readonly list = new BehaviorSubject<readonly Country[]>([]);
  /** Loading has failed without any list: it has to be retried. */
  readonly isMissing$ = new BehaviorSubject(false);
  readonly #parts: Parts;
  #loading: Promise<void> | undefined;
  #location: Promise<string | undefined> | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Loads once. Without countries, the next call retries. */
  load(): Promise<void> {
    this.#loading ??= this.#load().finally(() => {
      const isMissing = this.list.value.length === 0;
      if (isMissing) this.#loading = undefined;
      this.isMissing$.next(isMissing);
    });
    return this.#loading;
  }

  byId = (id: number): Country | undefined => this.list.value.findLast((country) => country.id === id);

  /** By two-letter code. */
  byIso = (code: string): Country | undefined => this.#find('shortCode', code);

  /** By three-letter code. */
  byIso3 = (code: string): Country | undefined => this.#find('longCode', code);

  /** Finds codes with a hyphen with and without it. */
  byPhoneCode(code: string): Country | undefined {
    const digits = digitsIn(code);
    if (!digits) return undefined;
    const owners = this.list.value.filter(({ phoneCode }) => digitsIn(phoneCode) === digits);
    return owners.find(({ shortCode }) => mainCountries.has(shortCode)) ?? owners.at(-1);
  }

  /** Most likely country of an international number. */
  byPhone(number: string): Country | undefined {
    const digits = digitsIn(number);
    const iso = countryOfPrefix(digits);
    if (iso) return this.byIso(iso);
    for (let length = Math.min(digits.length, longestCode); length > 0; length--) {
      const country = this.byPhoneCode(digits.slice(0, length));
      if (country) return country;
    }
    return undefined;
  }

  /** The country that the broker sees by the network's address. Undefined if it does not say. */
  async locate(): Promise<Country | undefined> {
    const [code] = await Promise.all([this.#place(), this.load()]);
    return code ? this.byIso3(code) : undefined;
  }

  /**
   * The user's likely country: by the network's location, else by the device's language. Undefined only without countries.
   * `timeout`: milliseconds to wait for the location, for callers that cannot use a late one.
   */
  async guess({ timeout }: { timeout?: number } = {}): Promise<Country | undefined> {
    const location = this.locate();
    const [located] = await Promise.all([timeout === undefined ? location : Promise.race([location, delay(timeout)]), this.load()]);
    const region = parseLocaleTag(this.#parts.deviceLanguage)?.country ?? 'US';
    return located ?? this.byIso(region) ?? this.byIso('GB') ?? this.list.value[0];
  }

  isProhibited = (country: Country): boolean => country.blocked || this.#parts.prohibited().includes(country.shortCode);

  #find(key: 'shortCode' | 'longCode', text: string): Country | undefined {
    const wanted = text.toLowerCase();
    return this.list.value.find((country) => country[key].toLowerCase() === wanted);
  }

  async #load(): Promise<void> {
    const { store, shipped } = this.#parts;
    const kept = await store.read('countries', (text) => readCountries(JSON.parse(required(text, 'string'))));
    if (kept?.length && kept.every(({ localName }) => localName !== undefined)) {
      this.#publish(kept);
      // Refreshes the stored list for the next start.
      void this.#fetch().catch(() => undefined);
      return;
    }
    const asked = this.#fetch();
    try {
      this.#publish(
        await withTimeout(
          listTimeout,
          () => asked,
          () => new Error('The countries are late'),
        ),
      );
    } catch {
      asked.then((late) => late.length > 0 && this.#publish(late)).catch(() => undefined);
      // Falls back to the bundled list: without countries no phone number can be entered.
      const own = readCountries(await shipped());
      if (this.list.value.length === 0) this.#publish(own);
    }
  }

  async #fetch(): Promise<readonly Country[]> {
    const { client, store, log } = this.#parts;
    const countries = await client.send({ area: 'reference-books', path: 'countries', bearer: 'device' }, readCountries);
    if (countries.length > 0) {
      await store
        .write('countries', writeCountries(countries))
        .catch((error: unknown) => log.exception('The countries cannot be kept', error, tag));
    }
    return countries;
  }

  #publish(countries: readonly Country[]): void {
    this.list.next([...countries].sort((a, b) => (a.name < b.name ? -1 : 1)));
    this.isMissing$.next(countries.length === 0);
  }

  /** Asked once; after a failure again by the next caller. */
  #place(): Promise<string | undefined> {
    const { client, log } = this.#parts;
    this.#location ??= client
      .send({ area: 'geolocation', path: 'geolocation/current', bearer: 'device' }, (code) => required(code, 'string'))
      .catch((error: unknown) => {
        log.exception('The place is unknown', error, tag);
        this.#location = undefined;
        return undefined;
      });
    return this.#location;
  }
}
