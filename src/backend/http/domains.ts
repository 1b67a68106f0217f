import type { Logger } from '../../core/logger';
import type { ApiModel } from './apiModel';

/** The known domain groups and the word in their addresses that tells them apart. */
const groups: ReadonlyMap<string, string> = new Map([
  ['web-api', 'api'],
  ['trading-api', 'api'],
  ['static-content', 'static-content'],
]);

const tag = 'HttpsDomainPerfomanceService';

interface Ranking {
  readonly endpoint: string;
  readonly elapsed: number;
}

/** The milliseconds after which the domain answered, or none. */
export type Ping = (domain: string) => Promise<number | undefined>;

/** Finds the fastest domain of each group; measured once a run. */
export class Domains {
  readonly found = new Map<string, string>();
  readonly ready: Promise<void>;
  readonly #rankings = new Map<string, Ranking>();
  readonly #ping: Ping;
  readonly #log: Logger;

  constructor(model: ApiModel, ping: Ping, log: Logger) {
    this.#ping = ping;
    this.#log = log;
    this.ready = this.#rank(model);
  }

  async #rank({ domains }: ApiModel): Promise<void> {
    const measured = [...domains.keys()].find((group) => groups.has(group));
    await Promise.all(
      [...domains].filter(([group]) => group === measured || !groups.has(group)).map((entry) => this.#measure(...entry, measured)),
    );
  }

  /** Ends with the first answer; a slower one that measured less time may still take over later. */
  async #measure(group: string, domains: readonly string[], measured: string | undefined): Promise<void> {
    const [only, ...others] = domains;
    if (only === undefined) return this.#log.exception(`Empty domains list in ${group} group`, undefined, tag);
    const record = (endpoint: string, elapsed: number): void => {
      this.#record(group, endpoint, elapsed);
      if (group === measured) this.#share(group);
    };
    if (others.length === 0) return record(only, 0);
    const answers = domains.map(async (domain) => {
      const elapsed = await this.#ping(domain);
      if (elapsed === undefined) throw new Error(`${domain} does not answer`);
      record(domain, elapsed);
    });
    await Promise.any(answers).catch(() => this.#log.warning(`No domain of ${group} answers`, tag));
  }

  #record(group: string, endpoint: string, elapsed: number): void {
    const present = this.#rankings.get(group);
    if (present && present.elapsed <= elapsed) return;
    this.#rankings.set(group, { endpoint, elapsed });
    this.found.set(group, endpoint);
  }

  #share(measured: string): void {
    const winner = this.#rankings.get(measured);
    const word = groups.get(measured);
    if (!winner || word === undefined) return;
    for (const [group, own] of groups) {
      if (group !== measured) this.#record(group, winner.endpoint.replace(word, own), winner.elapsed);
    }
  }
}
