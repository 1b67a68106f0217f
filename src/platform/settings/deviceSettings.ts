import { BehaviorSubject, Subject } from 'rxjs';
import type { NamedStore } from '../../backend/storage/namedStores';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { type JsonObject, optional, required, requiredMap } from '../../core/wire/json';
import { readStoredLocale } from '../../l10n/locale';
import type { AppConfiguration } from '../configuration/appConfiguration';

export type ThemeChoice = 'dark' | 'light';

/** Settings of which the broker keeps a copy. */
const synced = ['language', 'theme', 'enable_push'] as const;
type SyncedSetting = (typeof synced)[number];

interface Parts {
  readonly store: NamedStore;
  readonly configuration: Pick<AppConfiguration, 'quotePeriod' | 'orderPeriod'>;
  readonly log: Logger;
}

const tag = 'SettingsService';
const periodKeys = { quote: 'default_quote_subscribe_period', order: 'default_order_subscribe_period' } as const;

const readTheme = (stored: unknown): ThemeChoice => (stored === 'Brightness.dark' ? 'dark' : 'light');
const readString = (value: unknown): string => required(value, 'string');
const readFlag = (value: unknown): boolean => required(value, 'bool');
const readPeriod = (value: unknown): number | undefined => {
  const period = Number(value);
  return Number.isSafeInteger(period) && period > 0 ? period : undefined;
};

/**
 * Settings of this device, independent of the user. To add one, add a field, a line in `#load` and a `change…` method that
 * stores it with `keep`. For a synced one, which `SettingsSync` exchanges with the broker, use `#change` and extend `adopt`.
 */
export class DeviceSettings {
  /** The stored values have been read. */
  readonly ready: Promise<void>;
  /** Tag of the chosen language; undefined = as the device. */
  readonly language = new BehaviorSubject<string | undefined>(undefined);
  /** Undefined = as the device. */
  readonly theme = new BehaviorSubject<ThemeChoice | undefined>(undefined);
  readonly isPushEnabled$ = new BehaviorSubject(true);
  /** Emits when the user has changed a synced setting. */
  readonly changes = new Subject<SyncedSetting>();

  readonly #parts: Parts;
  readonly #periods: { quote: number; order: number };
  #serialNumber: Promise<string> | undefined;
  #unsent: ReadonlySet<SyncedSetting> = new Set();
  /** Stored values of this device that those of the signed-in user have replaced; null = none was stored. */
  #replaced: Readonly<Record<string, string | null>> = {};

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

  /** Identifies this installation; created at the first start. */
  serialNumber(): Promise<string> {
    this.#serialNumber ??= this.#findSerialNumber();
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

  /** `isSynced`: the user's next device follows. */
  async enablePush(isEnabled: boolean, isSynced = true): Promise<void> {
    this.isPushEnabled$.next(isEnabled);
    await (isSynced ? this.#change('enable_push', isEnabled) : this.keep({ enable_push: isEnabled }));
  }

  /** Changed here, and the broker does not know yet. */
  isUnsent(key: SyncedSetting): boolean {
    return this.#unsent.has(key);
  }

  async markSent(key: SyncedSetting): Promise<void> {
    this.#unsent = new Set([...this.#unsent].filter((each) => each !== key));
    await this.keep({ unsent: [...this.#unsent] });
  }

  /** Stores entries. Without storage the values hold until the app closes. */
  async keep(entries: JsonObject): Promise<void> {
    const { store, log } = this.#parts;
    await store.writeAll(entries).catch((error: unknown) => log.exception(`Not kept: ${Object.keys(entries)}`, error, tag));
  }

  /**
   * Takes over the broker's copy, except for changes that it does not know yet. Language and theme are those of the signed-in user,
   * and leave the device with them. So does the switch for push messages, but it follows only at the sign-in, and never where
   * somebody has chosen: whoever silences one device wants the others to go on.
   */
  async adopt(copy: JsonObject, hasUser: boolean): Promise<void> {
    const changes: Record<string, unknown> = {};
    const language = optional(copy.language, 'string');
    // Applied at the next start, so that texts do not change while somebody reads them.
    if (hasUser && language && readStoredLocale(language) && !this.isUnsent('language')) changes.language = language;
    const theme = String(copy.theme ?? '');
    if (hasUser && theme && !this.isUnsent('theme')) changes.theme = `Brightness.${theme === '0' ? 'dark' : 'light'}`;
    await this.#replaceOwn(changes);
    if (changes.theme) this.theme.next(readTheme(changes.theme));
    if (hasUser) await this.#adoptPush(copy.enable_push);
    for (const name of ['quote', 'order'] as const) {
      const period = readPeriod(copy[periodKeys[name]]);
      if (period === undefined) continue;
      this.#periods[name] = period;
      changes[periodKeys[name]] = String(period);
    }
    await this.keep(changes);
  }

  /** Restores what was chosen on this device. Resolves with whether the language may be another one. */
  async forgetUser(): Promise<boolean> {
    const replaced = this.#replaced;
    if (Object.keys(replaced).length === 0) return false;
    this.#replaced = {};
    const own = Object.fromEntries(Object.entries(replaced).map(([key, value]) => [key, value ?? undefined]));
    if ('theme' in own) this.theme.next(own.theme === undefined ? undefined : readTheme(own.theme));
    if ('language' in own) this.language.next(own.language);
    if ('enable_push' in own) this.isPushEnabled$.next(true);
    await this.keep({ ...own, replaced: {} });
    return 'language' in own;
  }

  /** Once for each sign-in. */
  async #adoptPush(copy: unknown): Promise<void> {
    const own = await this.#parts.store.read('enable_push', readFlag);
    if (own !== undefined || 'enable_push' in this.#replaced || this.isUnsent('enable_push')) return;
    this.#replaced = { ...this.#replaced, enable_push: null };
    const isEnabled = String(copy ?? true) === 'true';
    if (isEnabled !== this.isPushEnabled$.value) this.isPushEnabled$.next(isEnabled);
    await this.keep({ enable_push: isEnabled, replaced: this.#replaced });
  }

  async #replaceOwn(changes: JsonObject): Promise<void> {
    const { store } = this.#parts;
    const replaced = { ...this.#replaced };
    for (const key of ['language', 'theme'] as const) {
      const own = await store.read(key, readString).catch(() => undefined);
      if (changes[key] !== undefined && changes[key] !== own && !(key in replaced)) replaced[key] = own ?? null;
    }
    if (isEqual(replaced, this.#replaced)) return;
    this.#replaced = replaced;
    await this.keep({ replaced });
  }

  async #findSerialNumber(): Promise<string> {
    const { store, log } = this.#parts;
    const fresh = randomId();
    try {
      return readString(await store.readOrMake('deviceSerialNumber', fresh));
    } catch (error) {
      log.exception('No serial number can be kept', error, tag);
      // Valid until the app closes. Devices with a common number would end each other's sessions.
      return fresh;
    }
  }

  async #load(): Promise<void> {
    const { store } = this.#parts;
    const [language, theme, push, unsent, quote, order, replaced] = await Promise.all([
      store.read('language', readString),
      store.read('theme', readString),
      store.read('enable_push', readFlag),
      store.read('unsent', (value) => required(value, 'list')),
      store.read(periodKeys.quote, readPeriod),
      store.read(periodKeys.order, readPeriod),
      store.read('replaced', (value) => requiredMap(value, (own) => optional(own, 'string') ?? null)),
    ]);
    this.#replaced = replaced ?? {};
    if (language) this.language.next(language);
    if (theme) this.theme.next(readTheme(theme));
    this.isPushEnabled$.next(push ?? true);
    this.#unsent = new Set(synced.filter((key) => unsent?.includes(key)));
    this.#periods.quote = quote ?? this.#periods.quote;
    this.#periods.order = order ?? this.#periods.order;
  }

  async #change(key: SyncedSetting, value: string | boolean): Promise<void> {
    this.#unsent = new Set([...this.#unsent, key]);
    // Chosen on this device, so it stays.
    const { [key]: _, ...replaced } = this.#replaced;
    this.#replaced = replaced;
    await this.keep({ [key]: value, unsent: [...this.#unsent], replaced });
    this.changes.next(key);
  }
}
