import { Subject, type Subscription } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { HttpClient } from '../../backend/http/httpClient';
import type { L10NMessage } from '../../core/failures';
import { readableList } from '../../core/wire/json';
import type { UserService } from '../../session/model/userService';
import type { MoneyNotice } from '../../verification/model/moneyRules';
import { approvalChanges } from './approvalChanges';
import {
  type PaymentServiceProvider,
  type PaymentServiceProviderDetails,
  readProvider,
  readProviderDetails,
} from './paymentServiceProvider';
import type { PaymentSystemGroup } from './paymentSystemsByCategory';

type Account = Pick<TradingAccount, 'number'>;

/** Payment methods of an account. */
export interface PaymentSystemListing {
  readonly groups: readonly PaymentSystemGroup[];
  /** Descriptions by provider id, as far as they are loaded. */
  readonly descriptions: ReadonlyMap<number, L10NMessage>;
  /** Methods that the broker refused on submit, with the reason. */
  readonly closed: ReadonlyMap<number, MoneyNotice>;
}

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly users: Pick<UserService, 'user'>;
  readonly language: () => string;
}

/** The broker's payment methods for deposits. */
export class PaymentSystems {
  /** Emits when the payment methods may have changed: after a deposit, and when the user's approval changes. */
  readonly changes = new Subject<void>();
  readonly #parts: Parts;
  readonly #approval: Subscription;
  /** Prefetched details, so that a form opens at once. */
  readonly #early = new Map<string, Promise<PaymentServiceProviderDetails>>();
  /** Methods that were refused on submit, by account. */
  readonly #closed = new Map<string, PaymentSystemListing['closed']>();
  readonly #listings = new Map<string, PaymentSystemListing>();

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#approval = approvalChanges(parts.users).subscribe(() => {
      this.reopen();
      this.change();
    });
  }

  list({ number }: Account): Promise<readonly PaymentServiceProvider[]> {
    this.#early.clear();
    return this.#parts.client.send(
      {
        area: 'payments',
        path: 'deposit/psps',
        bearer: 'user',
        query: { tradingAccountNumber: number, language: this.#parts.language() },
      },
      (json) => readableList(json, readProvider, 'psps'),
    );
  }

  /** With the additional fields, which can depend on the currency. */
  details({ number }: Account, id: number, currency?: string): Promise<PaymentServiceProviderDetails> {
    const language = this.#parts.language();
    const key = `${number} ${id} ${language}`;
    const early = currency === undefined ? this.#early.get(key) : undefined;
    if (early) return early;
    const details = this.#parts.client.send(
      {
        area: 'payments',
        path: `deposit/psps/${id}`,
        bearer: 'user',
        query: { currency, tradingAccountNumber: number, language },
      },
      readProviderDetails,
    );
    if (currency === undefined) {
      this.#early.set(key, details);
      details.catch(() => this.#early.delete(key));
    }
    return details;
  }

  /** The last known methods, shown until the new ones are loaded. */
  listing({ number }: Account): PaymentSystemListing | undefined {
    return this.#listings.get(number);
  }

  keepListing({ number }: Account, listing: PaymentSystemListing | undefined): void {
    if (listing) this.#listings.set(number, listing);
    else this.#listings.delete(number);
  }

  closed({ number }: Account): PaymentSystemListing['closed'] {
    return this.#closed.get(number) ?? new Map();
  }

  close(account: Account, id: number, notice: MoneyNotice): void {
    this.#closed.set(account.number, new Map([...this.closed(account), [id, notice]]));
  }

  /** Gives refused methods another chance. */
  reopen(): void {
    this.#closed.clear();
  }

  /** Invalidates all known methods. */
  change(): void {
    this.#listings.clear();
    this.changes.next();
  }

  dispose(): void {
    this.#approval.unsubscribe();
    this.changes.complete();
  }
}
