import type { HttpClient } from '../../backend/http/httpClient';
import type { NamedStore } from '../../backend/storage/namedStores';
import { applicationId } from '../../core/application';
import { Sequencer } from '../../core/async/sequencer';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { required, requiredMap } from '../../core/wire/json';
import { localeForDevice, localeToJson, readStoredLocale } from '../../l10n/locale';
import type { BrokerApi } from '../configuration/brokerApi';
import { deviceFacts } from './deviceFacts';
import type { DeviceSettings } from './deviceSettings';

type Texts = Readonly<Record<string, string>>;

interface Parts {
  readonly settings: DeviceSettings;
  readonly api: Pick<BrokerApi, 'adopt'>;
  readonly store: Pick<NamedStore, 'read'>;
  readonly client: Pick<HttpClient, 'send'>;
  /** Whether the broker knows this device as that of the signed-in user. */
  readonly hasUser: () => boolean;
  readonly log: Logger;
}

const tag = 'SettingsService';

/** Keeps the device's settings and the broker's copy of them in sync. */
export class SettingsSync {
  readonly #parts: Parts;
  /** In sequence: an older choice never arrives last, and a fetched copy is never older than what was sent. */
  readonly #queue = new Sequencer();

  constructor(parts: Parts) {
    this.#parts = parts;
    parts.settings.changes.subscribe((changed) => {
      void this.#enqueue(() => this.#sendUnsent());
      // The broker's copy contains texts in the user's language.
      if (changed === 'language') void this.#enqueue(() => this.#fetch());
    });
  }

  /** Sends unsent changes, then fetches the broker's copy. Never rejects. */
  async run(): Promise<void> {
    await this.#parts.settings.ready;
    await this.#enqueue(() => this.#sendFacts());
    await this.#enqueue(() => this.#sendUnsent());
    await this.#enqueue(() => this.#fetch());
  }

  /** Tells the broker how the push service reaches this device. Rejects on failure, because no push would arrive. */
  async keepPushToken(token: string, transport: string): Promise<void> {
    await this.#post('devices', { properties: { push_token: token, push_transport_type: transport } });
    await this.#parts.settings.keep({ push_token: token });
  }

  #enqueue(task: () => Promise<void>): Promise<void> {
    return this.#queue.run(task).catch((error: unknown) => this.#parts.log.exception('The broker has no copy of the settings', error, tag));
  }

  async #sendUnsent(): Promise<void> {
    const { settings } = this.#parts;
    const theme = settings.theme.value;
    if (settings.isUnsent('language')) await this.#sendLanguage();
    if (settings.isUnsent('theme') && theme) {
      await this.#post('settings', { settings: { theme: theme === 'dark' ? '0' : '1' } });
      if (theme === settings.theme.value) await settings.markSent('theme');
    }
    const isPushEnabled = settings.isPushEnabled$.value;
    if (settings.isUnsent('enable_push')) {
      await this.#post('settings', { settings: { enable_push: String(isPushEnabled) } });
      if (isPushEnabled === settings.isPushEnabled$.value) await settings.markSent('enable_push');
    }
  }

  async #sendLanguage(): Promise<void> {
    const { settings } = this.#parts;
    const language = settings.language.value;
    const locale = this.#locale();
    await this.#post('settings', { settings: locale });
    await this.#post('devices', { properties: locale });
    // Changed again during the request: the newer choice is still unsent.
    if (language === settings.language.value) await settings.markSent('language');
  }

  async #sendFacts(): Promise<void> {
    const { settings, store } = this.#parts;
    const facts = deviceFacts(navigator, this.#locale());
    const sent = await store.read('deviceInfoAsMap', (value) => requiredMap(value, (text) => required(text, 'string')));
    if (isEqual(facts, sent)) return;
    await this.#post('devices', { properties: facts });
    await settings.keep({ deviceInfoAsMap: facts });
  }

  async #fetch(): Promise<void> {
    const { settings, api, client } = this.#parts;
    const path = `settings/${encodeURIComponent(await settings.serialNumber())}/${applicationId}`;
    const copy = await client.send({ area: 'settings', path, bearer: 'device' }, (json) => required(json ?? {}, 'map'));
    await Promise.all([settings.adopt(copy, this.#parts.hasUser()), api.adopt(copy.api)]);
  }

  /** The language that the app is shown in. */
  #locale(): { readonly language: string; readonly country: string } {
    const { value } = this.#parts.settings.language;
    return localeToJson((value && readStoredLocale(value)) || localeForDevice(navigator.language));
  }

  async #post(path: 'settings' | 'devices', part: Readonly<Record<string, Texts>>): Promise<void> {
    const { settings, client } = this.#parts;
    const body = { serialNumber: await settings.serialNumber(), ...part, applicationId };
    await client.send({ area: 'settings', path, method: 'POST', body, bearer: 'device' }, () => undefined);
  }
}
