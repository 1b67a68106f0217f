import { dedupe } from '../../core/async/dedupe';
import type { Logger } from '../../core/log/logger';
import type { ApiModel } from './apiModel';

/** Known domain groups, with the word that marks their addresses. */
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

/** Resolves with the response time in milliseconds, or undefined without an answer. */
export type Ping = (domain: string) => Promise<number | undefined>;

/** Address of another group on the same host. */
const counterpart = (domain: string, of: string, group: string): string => domain.replace(groups.get(of) ?? '', groups.get(group) ?? '');

/** Picks the fastest domain of each group and replaces it when it stops answering. */
export class Domains {
  readonly found = new Map<string, string>();
  readonly ready: Promise<void>;
  readonly #rankings = new Map<string, Ranking>();
  readonly #ping: Ping;
  readonly #log: Logger;
  /** The first known group. Others with the same hosts use its choice and are not measured. */
  readonly #leader: string | undefined;
  readonly #followers: readonly string[];
  readonly #candidates: readonly (readonly [group: string, domains: readonly string[]])[];

  constructor({ domains }: ApiModel, ping: Ping, log: Logger) {
    this.#ping = ping;
    this.#log = log;
    const leader = [...domains.keys()].find((group) => groups.has(group));
    const leading = (leader !== undefined && domains.get(leader)) || [];
    this.#leader = leader;
    this.#followers = [...domains.keys()].filter((group) => {
      if (leader === undefined || group === leader || !groups.has(group) || leading.length === 0) return false;
      return leading.every((domain) => domains.get(group)?.includes(counterpart(domain, leader, group)));
    });
    this.#candidates = [...domains].filter(([group]) => !this.#followers.includes(group));
    this.ready = this.#forAll((group, candidates) => this.#measure(group, candidates));
  }

  /** Called after a request that reached nobody. Concurrent callers share one check. */
  readonly lookAgain = dedupe(() => this.#forAll((group, candidates) => this.#replace(group, candidates)));

  async #forAll(run: (group: string, candidates: readonly string[]) => Promise<void>): Promise<void> {
    await Promise.all(this.#candidates.map((entry) => run(...entry)));
  }

  /** Keeps a domain that still answers, and one that has no alternative. */
  async #replace(group: string, candidates: readonly string[]): Promise<void> {
    const chosen = this.found.get(group);
    if (candidates.length < 2 || (chosen !== undefined && (await this.#ping(chosen)) !== undefined)) return;
    this.#log.warning(`The domain of ${group} has died`, tag);
    for (const each of this.#ledBy(group)) this.#rankings.delete(each);
    await this.#measure(group, candidates);
  }

  /** Resolves with the first answer. A domain with a shorter measured time may still replace it later. */
  async #measure(group: string, domains: readonly string[]): Promise<void> {
    const [only, ...others] = domains;
    if (only === undefined) return this.#log.exception(`Empty domains list in ${group} group`, undefined, tag);
    const record = (endpoint: string, elapsed: number): void => {
      for (const each of this.#ledBy(group)) this.#record(each, each === group ? endpoint : counterpart(endpoint, group, each), elapsed);
    };
    if (others.length === 0) return record(only, 0);
    const answers = domains.map(async (domain) => {
      const elapsed = await this.#ping(domain);
      if (elapsed === undefined) throw new Error(`${domain} does not answer`);
      record(domain, elapsed);
    });
    await Promise.any(answers).catch(() => this.#log.warning(`No domain of ${group} answers`, tag));
  }

  #ledBy(group: string): readonly string[] {
    return group === this.#leader ? [group, ...this.#followers] : [group];
  }

  #record(group: string, endpoint: string, elapsed: number): void {
    const present = this.#rankings.get(group);
    if (present && present.elapsed <= elapsed) return;
    this.#rankings.set(group, { endpoint, elapsed });
    this.found.set(group, endpoint);
  }
}
