import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import { appVersion } from '../../core/application';
import { Inquiry } from '../../core/async/inquiry';
import type { Logger } from '../../core/log/logger';
import { routes } from '../../core/routing/routes';
import { optionalBool, RequiredCastException, required } from '../../core/wire/json';
import { isOlder } from './isOlder';

interface AppUpdateInfo {
  readonly os: string;
  readonly version: string;
  readonly buildType: string;
  readonly tenant: string;
  /** The update is mandatory. */
  readonly force: boolean;
  /** Address in the app store. */
  readonly url: string;
}

export function readUpdateInfo(json: unknown): AppUpdateInfo {
  const source = required(json, 'map', 'AppUpdateInfo');
  const text = (key: string): string => required(source[key], 'string', 'AppUpdateInfo');
  const force = optionalBool(source.force, 'AppUpdateInfo');
  if (force === undefined) throw new RequiredCastException('as required for method = AppUpdateInfo - "force" is missing');
  return { os: text('os'), version: text('version'), buildType: text('buildType'), tenant: text('tenant'), force, url: text('url') };
}

/** Checks for updates, and opens the update page once. */
export class RequiredUpdate extends Inquiry {
  readonly #client: Pick<HttpClient, 'send'>;
  readonly #log: Logger;
  readonly #isAvailable: () => Promise<boolean>;
  /** The available update. */
  readonly update = new BehaviorSubject<AppUpdateInfo | undefined>(undefined);
  #isOffered = false;

  /** `isAvailable`: whether this device can get a new version now. */
  constructor(client: Pick<HttpClient, 'send'>, log: Logger, isAvailable: () => Promise<boolean>) {
    super();
    this.#client = client;
    this.#log = log;
    this.#isAvailable = isAvailable;
  }

  protected async load(): Promise<void> {
    try {
      const request = { area: 'settings', path: 'applications/android/global', bearer: 'device', isUrgent: true } as const;
      const info = await this.#client.send(request, readUpdateInfo);
      // Nobody is bothered with an optional update that they cannot get yet.
      const isNewer = isOlder(appVersion, info.version) && (info.force || (await this.#isAvailable()));
      this.#log.info(isNewer ? `There is update with link ${info.url}.` : 'There is no update.', 'FetchSettingsUpdateEvent');
      this.update.next(isNewer ? info : undefined);
    } catch (error) {
      this.#log.exception('Nobody knows whether there is an update', error, 'FetchSettingsUpdateEvent');
      throw error;
    }
  }

  /** Location of the update page; undefined after the first time, unless the update is mandatory. */
  takeLocation(from: string): string | undefined {
    const update = this.update.value;
    if (!update || (this.#isOffered && !update.force)) return undefined;
    this.#isOffered = true;
    return routes.update.location({ from, currentVersion: appVersion, availableVersion: update.version });
  }
}
