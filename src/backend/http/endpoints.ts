import { AppException } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { ApiDescriptor, ApiModel } from './apiModel';
import type { Domains } from './domains';
import type { ApiArea, ApiRequest } from './request';

const ofServers: ReadonlySet<ApiArea> = new Set(['symbols', 'trading']);

const segment = (text: string): string => (text ? `/${text}` : '');

/** Builds the addresses of calls and hubs. */
export class Endpoints {
  readonly #model: ApiModel;
  readonly #log: Logger;
  readonly #bestDomains: ReadonlyMap<string, string>;
  /** Resolves when all addresses and the fastest domains are known, or when no domain has answered. */
  readonly ready: Promise<void>;
  /** Called after a request that reached nobody: if its domain is down, later addresses use another one. */
  readonly lookAgain: () => Promise<void>;

  constructor(model: ApiModel, domains: Pick<Domains, 'found' | 'ready' | 'lookAgain'>, log: Logger) {
    this.#model = model;
    this.#bestDomains = domains.found;
    this.ready = Promise.all([domains.ready, model.ready]).then(() => undefined);
    this.lookAgain = domains.lookAgain;
    this.#log = log;
  }

  /** Addresses at which an area may be reached: the candidates of its domain group, or else its own. */
  hosts(area: ApiArea): readonly string[] {
    const { base, baseKey = '' } = this.#descriptor(area, undefined);
    const candidates = this.#model.domains.get(baseKey) ?? [];
    return candidates.length > 0 ? candidates : [base];
  }

  /** Base address of an area, including its version. */
  url(area: ApiArea, serverId?: string, version?: string): string {
    const descriptor = this.#descriptor(area, serverId);
    return `${this.#base(descriptor)}${descriptor.path}${segment(version ?? descriptor.version)}`;
  }

  hubUrl(area: ApiArea, serverId: string | undefined, hubPath: string): string {
    return `${this.url(area, serverId)}/${hubPath}`;
  }

  address({ area, serverId, version, path, query = {} }: ApiRequest): string {
    const parameters = new URLSearchParams();
    for (const [name, value] of Object.entries(query)) {
      if (value !== null && value !== undefined) parameters.append(name, String(value));
    }
    const search = parameters.toString();
    const url = `${this.url(area, serverId, version)}/${path}`;
    return search ? `${url}${url.includes('?') ? '&' : '?'}${search}` : url;
  }

  #descriptor(area: ApiArea, serverId: string | undefined): ApiDescriptor {
    const { descriptors } = this.#model;
    const descriptor = ofServers.has(area)
      ? [...descriptors].find(([name, { properties }]) => name.includes(area) && properties.serverId === serverId)?.[1]
      : descriptors.get(area);
    if (descriptor) return descriptor;
    throw new AppException({ logged: `Api not found. Path: ${area}, ServerId: ${serverId ?? ''}.` });
  }

  #base({ base, baseKey, path }: ApiDescriptor): string {
    if (baseKey === undefined) return base;
    const best = this.#bestDomains.get(baseKey);
    if (best === undefined) this.#log.warning(`Not found best domain for ${baseKey}, endpoint: ${path}`, 'bestDomain');
    return best ?? base;
  }
}
