import { HttpsException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { CachedQuery } from '../../backend/storage/cachedQuery';
import type { NamedStore } from '../../backend/storage/namedStores';
import { logFetch } from '../../core/log/logFetch';
import type { Logger } from '../../core/log/logger';
import type { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import type { User } from '../../session/model/user';
import { readUserInterest, type UserInterest, writeUserInterest } from './userInterest';

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly store: Pick<NamedStore, 'read' | 'writeAll'>;
  readonly configuration: Pick<RemoteConfiguration, 'bool' | 'list'>;
  readonly log: Logger;
}

/** The interest programme and the user's earnings. */
export class InterestService {
  readonly #parts: Parts;
  #figures: CachedQuery<UserInterest> | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Approved users who live in a country with the programme. */
  isEligible = ({ statusNumber, residenceCountryId }: Pick<User, 'statusNumber' | 'residenceCountryId'>): boolean => {
    const { configuration } = this.#parts;
    return (
      configuration.bool('user_interest_enabled') &&
      statusNumber === 'approved' &&
      configuration.list('user_interest_configuration', 'countryIds').includes(String(residenceCountryId))
    );
  };

  figures(userId: string): CachedQuery<UserInterest> {
    const { store, log } = this.#parts;
    this.#figures ??= new CachedQuery({
      log,
      tag: 'InterestHolder',
      event: 'LoadInterestEvent',
      device: { store, key: userId, read: readUserInterest, write: (figures) => ({ [userId]: writeUserInterest(figures) }) },
      fetch: () => logFetch(log, 'UserInterestRepositoryImpl', ['interest', ` for user: ${userId}`], () => this.#fetch()),
    });
    return this.#figures;
  }

  /** An empty or missing response means no figures; cached ones are then obsolete. */
  async #fetch(): Promise<UserInterest> {
    try {
      return await this.#parts.client.send({ area: 'data', path: 'me/reports/interest_calculation', bearer: 'user' }, (json) =>
        readUserInterest(json ?? {}),
      );
    } catch (error) {
      if (error instanceof HttpsException && error.status === 404) return {};
      throw error;
    }
  }
}
