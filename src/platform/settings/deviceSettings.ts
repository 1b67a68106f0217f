import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import type { NamedStore } from '../../backend/storage/namedStores';
import { applicationId } from '../../core/application';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { type JsonObject, optional, required, requiredMap } from '../../core/wire/json';
import { localeForDevice, localeToJson, readStoredLocale } from '../../l10n/locale';
import type { AppConfiguration } from '../configuration/appConfiguration';
import { deviceFacts } from './deviceFacts';

export type ThemeChoice = 'dark' | 'light';

type Texts = Readonly<Record<string, string>>;

/** Settings that the user changes here and the broker keeps a copy of. */
const shared = ['language', 'theme', 'enable_push'] as const;
type Shared = (typeof shared)[number];

interface Parts {
  readonly store: NamedStore;
  /** Looked up at each call: the client's tokens need the serial number from here. */
  readonly client: () => Pick<HttpClient, 'send'>;
  readonly configuration: Pick<AppConfiguration, 'quotePeriod' | 'orderPeriod'>;
  readonly log: Logger;
}

const tag = 'SettingsService';
const periodKeys = { quote: 'default_quote_subscribe_period', order: 'default_order_subscribe_period' } as const;

const readString = (value: unknown): string => required(value, 'string');
const readPeriod = (value: unknown): number | undefined => {
  const period = Number(value);
  return Number.isSafeInteger(period) && period > 0 ? period : undefined;
};

/** What belongs to this device, whoever is signed in. Kept here first; the broker's copy follows when it can. */
export class DeviceSettings {
  /** The device's store was read: the values below are the user's. */
  readonly ready: Promise<void>;
  /** Tag of the chosen language; none = as the device. */
  readonly language = new BehaviorSubject<string | undefined>(undefined);
  /** None = as the device. */
  readonly theme = new BehaviorSubject<ThemeChoice | undefined>(undefined);
  readonly isPushEnabled = new BehaviorSubject(true);

  readonly #parts: Parts;
  readonly #periods: { quote: number; order: number };
  #serialNumber: Promise<string> | undefined;
  #unsent: ReadonlySet<Shared> = new Set();
  #lastCall: Promise<void> = Promise.resolve();

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#periods = { quote: parts.configuration.quotePeriod, order: parts.configuration.orderPeriod };
    this.ready = this.#load().catch((error: unknown) => parts.log.exception('The settings could not be read', error, tag));
  }

  /** Milliseconds between two messages of quotes. */
  get quotePeriod(): number {
    return this.#periods.quote;
  }

  get orderPeriod(): number {
    return this.#periods.order;
  }

  /** This installation's own number, made at the first start. */
  serialNumber(): Promise<string> {
    const { store, log } = this.#parts;
    this.#serialNumber ??= store
      .readOrMake('deviceSerialNumber', randomId())
      .then(readString)
      .catch((error: unknown) => {
        log.exception('No serial number can be kept', error, tag);
        return 'fallbackUdid';
      });
    return this.#serialNumber;
  }

  async changeLanguage(languageTag: string): Promise<void> {
    this.language.next(languageTag);
    await this.#change('language', languageTag);
  }

  async changeTheme(theme: ThemeChoice): Promise<void> {
    this.theme.next(theme);
    await this.#change('theme', `Brightness.${theme}`);
  }

  async enablePush(isEnabled: boolean): Promise<void> {
    this.isPushEnabled.next(isEnabled);
    await this.#change('enable_push', isEnabled);
  }

  /** Where the push service reaches this device. The broker has to know, so a failure reaches the caller. */
  async keepPushToken(token: string, transport: string): Promise<void> {
    await this.#post('devices', { properties: { push_token: token, push_transport_type: transport } });
    await this.#keep({ push_token: token });
  }

  /** Brings this device and the broker's copy together, once after the start. */
  async sync(): Promise<void> {
    await this.ready;
    await this.#quietly(() => this.#sendFacts());
    await this.#quietly(() => this.#sendUnsent());
    await this.#quietly(() => this.#fetch());
  }

  async #load(): Promise<void> {
    const { store } = this.#parts;
    const [language, theme, push, unsent, quote, order] = await Promise.all([
      store.read('language', readString),
      store.read('theme', readString),
      store.read('enable_push', (value) => required(value, 'bool')),
      store.read('unsent', (value) => required(value, 'list')),
      store.read(periodKeys.quote, readPeriod),
      store.read(periodKeys.order, readPeriod),
    ]);
    if (language) this.language.next(language);
    if (theme) this.theme.next(theme === 'Brightness.dark' ? 'dark' : 'light');
    this.isPushEnabled.next(push ?? true);
    this.#unsent = new Set(shared.filter((key) => unsent?.includes(key)));
    this.#periods.quote = quote ?? this.#periods.quote;
    this.#periods.order = order ?? this.#periods.order;
  }

  /** What the device has no room for holds until the app closes. */
  async #keep(entries: JsonObject): Promise<void> {
    const { store, log } = this.#parts;
    await store.writeAll(entries).catch((error: unknown) => log.exception(`Not kept: ${Object.keys(entries)}`, error, tag));
  }

  async #change(key: Shared, value: string | boolean): Promise<void> {
    this.#unsent = new Set([...this.#unsent, key]);
    await this.#keep({ [key]: value, unsent: [...this.#unsent] });
    void this.#quietly(() => this.#sendUnsent());
  }

  async #sendUnsent(): Promise<void> {
    const theme = this.theme.value;
    if (this.#unsent.has('language')) await this.#sendLanguage();
    if (this.#unsent.has('theme') && theme) {
      await this.#post('settings', { settings: { theme: theme === 'dark' ? '0' : '1' } });
      if (theme === this.theme.value) await this.#markSent('theme');
    }
    const isPushEnabled = this.isPushEnabled.value;
    if (this.#unsent.has('enable_push')) {
      await this.#post('settings', { settings: { enable_push: String(isPushEnabled) } });
      if (isPushEnabled === this.isPushEnabled.value) await this.#markSent('enable_push');
    }
  }

  async #sendLanguage(): Promise<void> {
    const language = this.language.value;
    const locale = this.#locale();
    await this.#post('settings', { settings: locale });
    await this.#post('devices', { properties: locale });
    // A newer choice made meanwhile is still to be sent.
    if (language === this.language.value) await this.#markSent('language');
  }

  async #markSent(key: Shared): Promise<void> {
    this.#unsent = new Set([...this.#unsent].filter((each) => each !== key));
    await this.#keep({ unsent: [...this.#unsent] });
  }

  async #sendFacts(): Promise<void> {
    const { store } = this.#parts;
    const facts = deviceFacts(navigator, this.#locale());
    const sent = await store.read('deviceInfoAsMap', (value) => requiredMap(value, readString));
    if (isEqual(facts, sent)) return;
    await this.#post('devices', { properties: facts });
    await this.#keep({ deviceInfoAsMap: facts });
  }

  async #fetch(): Promise<void> {
    const { client } = this.#parts;
    const path = `settings/${encodeURIComponent(await this.serialNumber())}/${applicationId}`;
    const kept = await client().send({ area: 'settings', path, bearer: 'device', retries: 1 }, (json) => required(json ?? {}, 'map'));
    await this.#keep(this.#adopt(kept));
  }

  /** Takes over what the broker has; what the user changed here and the broker does not know yet stays. */
  #adopt(kept: JsonObject): JsonObject {
    const changes: Record<string, unknown> = {};
    const language = optional(kept.language, 'string');
    // Takes effect with the next start: texts do not change under the reader's eyes.
    if (language && !this.#unsent.has('language')) changes.language = language;
    if (kept.theme !== undefined && !this.#unsent.has('theme')) {
      const theme = String(kept.theme) === '0' ? 'dark' : 'light';
      changes.theme = `Brightness.${theme}`;
      if (theme !== this.theme.value) this.theme.next(theme);
    }
    if (kept.enable_push !== undefined && !this.#unsent.has('enable_push')) {
      const isEnabled = String(kept.enable_push) === 'true';
      changes.enable_push = isEnabled;
      if (isEnabled !== this.isPushEnabled.value) this.isPushEnabled.next(isEnabled);
    }
    for (const name of ['quote', 'order'] as const) {
      const period = readPeriod(kept[periodKeys[name]]);
      if (period === undefined) continue;
      this.#periods[name] = period;
      changes[periodKeys[name]] = String(period);
    }
    return changes;
  }

  /** The language that the app speaks. */
  #locale(): { readonly language: string; readonly country: string } {
    const { value } = this.language;
    return localeToJson((value && readStoredLocale(value)) || localeForDevice(navigator.language));
  }

  async #post(path: 'settings' | 'devices', part: Readonly<Record<string, Texts>>): Promise<void> {
    const body = { serialNumber: await this.serialNumber(), ...part, applicationId };
    await this.#parts.client().send({ area: 'settings', path, method: 'POST', body, bearer: 'device' }, () => undefined);
  }

  /** One after another: an older choice never arrives last, and no answer is older than what the broker was told. */
  #quietly(work: () => Promise<void>): Promise<void> {
    this.#lastCall = this.#lastCall
      .then(work)
      .catch((error: unknown) => this.#parts.log.exception('The broker has no copy of the settings', error, tag));
    return this.#lastCall;
  }
}
