import type { ApiDescriptor, ApiModel } from '../../backend/http/apiModel';
import type { NamedStore } from '../../backend/storage/namedStores';
import { buildVersion } from '../../core/application';
import type { Logger } from '../../core/log/logger';
import { required } from '../../core/wire/json';
import { readDescriptors } from './readApiModel';

const tag = 'SettingsService';
const build = Number(buildVersion);

interface Parts {
  /** The addresses of this build. */
  readonly own: ApiModel;
  readonly store: Pick<NamedStore, 'read' | 'writeAll' | 'remove'>;
  readonly log: Logger;
}

/** Addresses of the broker's interface. Those that it sends replace the ones of the build, also at later starts. */
export class BrokerApi implements ApiModel {
  readonly domains: ApiModel['domains'];
  readonly ready: Promise<void>;
  descriptors: ApiModel['descriptors'];
  readonly #parts: Parts;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.domains = parts.own.domains;
    this.descriptors = parts.own.descriptors;
    this.ready = this.#load().catch((error: unknown) => parts.log.exception('The stored addresses cannot be read', error, tag));
  }

  /** `json` is missing if the broker sends no addresses. */
  async adopt(json: unknown): Promise<void> {
    const { store, log } = this.#parts;
    const received = readDescriptors(json);
    this.#use(received);
    const entries = Object.fromEntries([...received].map(([name, descriptor]) => [name, JSON.stringify(descriptor)]));
    await store
      .writeAll({ api: JSON.stringify(entries), apiVersion: build })
      .catch((error: unknown) => log.exception('The addresses are not kept', error, tag));
  }

  async #load(): Promise<void> {
    const { store } = this.#parts;
    // Another build may know other areas and versions.
    if ((await store.read('apiVersion', Number)) === build) {
      const stored = await store.read('api', (text) => required(JSON.parse(required(text, 'string')), 'map'));
      this.#use(readDescriptors([stored]));
    } else {
      await Promise.all([store.remove('api'), store.remove('apiVersion')]);
    }
  }

  #use(received: ReadonlyMap<string, ApiDescriptor>): void {
    this.descriptors = new Map([...this.#parts.own.descriptors, ...received]);
  }
}
