import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import { required } from '../../core/wire/json';
import { readWithdrawalDestination, type WithdrawalDestination } from './withdrawalDestination';

/** Destinations for withdrawals. Cached ones are shown while they are loaded again. */
export class WithdrawalDestinations {
  readonly known = new BehaviorSubject<readonly WithdrawalDestination[] | undefined>(undefined);
  readonly #client: Pick<HttpClient, 'send'>;

  constructor(client: Pick<HttpClient, 'send'>) {
    this.#client = client;
  }

  async refresh(): Promise<void> {
    const destinations = await this.#client.send({ area: 'payments', path: 'withdrawal/destination-types', bearer: 'user' }, (json) =>
      required(json, 'list', 'destinations').flatMap((item) => (item === null ? [] : [readWithdrawalDestination(item)])),
    );
    this.known.next(destinations);
  }

  dispose(): void {
    this.known.complete();
  }
}
