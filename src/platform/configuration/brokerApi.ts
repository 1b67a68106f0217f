import type { ApiDescriptor, ApiModel } from '../../backend/http/apiModel';
import type { NamedStore } from '../../backend/storage/namedStores';
import { buildVersion } from '../../core/application';
import { unblockedTimeout } from '../../core/async/unblockedTimeout';
import type { Logger } from '../../core/log/logger';
import { required } from '../../core/wire/json';
import { readDescriptors } from './readApiModel';

const tag = 'SettingsService';
const build = Number(buildVersion);
/** Milliseconds to read the stored addresses before the first request uses those of the build. */
const readLimit = 1_000;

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
  /** The addresses of this build. If they change, the broker has moved, and those that it had sent before lead nowhere. */
  readonly #built: string;
  /** The broker has sent its addresses in this run. */
  #isCurrent = false;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.domains = parts.own.domains;
    this.descriptors = parts.own.descriptors;
    this.#built = JSON.stringify([...this.domains, ...this.descriptors]);
    const loading = this.#load().catch((error: unknown) => parts.log.exception('The stored addresses cannot be read', error, tag));
    this.ready = Promise.race([loading, unblockedTimeout(readLimit)]);
  }

  /** `json` is missing if the broker sends no addresses. */
  async adopt(json: unknown): Promise<void> {
    const { store, log } = this.#parts;
    const received = readDescriptors(json);
    this.#isCurrent = true;
    this.#use(received);
    const entries = Object.fromEntries([...received].map(([name, descriptor]) => [name, JSON.stringify(descriptor)]));
    await store
      .writeAll({ api: JSON.stringify(entries), apiVersion: build, apiReplaced: this.#built })
      .catch((error: unknown) => log.exception('The addresses are not kept', error, tag));
  }

  async #load(): Promise<void> {
    const { store } = this.#parts;
    const [version, replaced, stored] = await Promise.all([
      store.read('apiVersion', Number),
      store.read('apiReplaced', String),
      store.read('api', (text) => required(JSON.parse(required(text, 'string')), 'map')),
    ]);
    const isOfBuild = version === build && replaced === this.#built;
    if (isOfBuild && !this.#isCurrent) this.#use(readDescriptors([stored]));
    // Another build may know other areas and versions.
    if (version !== undefined && !isOfBuild) await Promise.all([store.remove('api'), store.remove('apiVersion')]);
  }

  #use(received: ReadonlyMap<string, ApiDescriptor>): void {
    this.descriptors = new Map([...this.#parts.own.descriptors, ...received]);
  }
}
