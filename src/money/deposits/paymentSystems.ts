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

type Account = Pick<TradingAccount, 'number' | 'currency'>;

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

interface RecentDetails {
  readonly at: number;
  readonly details: Promise<PaymentServiceProviderDetails>;
}

/** Milliseconds after which a form asks for its limits again. */
const recent = 120_000;

/** The broker's payment methods for deposits. */
export class PaymentSystems {
  /** Emits when the payment methods may have changed: after a deposit, and when the user's approval changes. */
  readonly changes = new Subject<void>();
  readonly #parts: Parts;
  readonly #approval: Subscription;
  /** The list describes its methods with the same details with which a form opens a moment later. */
  readonly #recent = new Map<string, RecentDetails>();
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

  list(account: Account): Promise<readonly PaymentServiceProvider[]> {
    return this.#parts.client.send(
      {
        area: 'payments',
        path: 'deposit/psps',
        bearer: 'user',
        query: { tradingAccountNumber: account.number, language: this.#parts.language() },
      },
      (json) => readableList(json, (item) => readProvider(item, account), 'psps'),
    );
  }

  /** With the additional fields, which can depend on the currency. */
  details(account: Account, id: number, currency?: string): Promise<PaymentServiceProviderDetails> {
    const language = this.#parts.language();
    const key = `${this.#keyOf(account)} ${id}`;
    const known = currency === undefined ? this.#recent.get(key) : undefined;
    if (known && Math.abs(Date.now() - known.at) < recent) return known.details;
    const details = this.#parts.client.send(
      {
        area: 'payments',
        path: `deposit/psps/${id}`,
        bearer: 'user',
        query: { currency, tradingAccountNumber: account.number, language },
      },
      (json) => readProviderDetails(json, account),
    );
    if (currency === undefined) {
      this.#recent.set(key, { at: Date.now(), details });
      details.catch(() => this.#recent.delete(key));
    }
    return details;
  }

  /** The last known methods, shown until the new ones are loaded. */
  listing(account: Account): PaymentSystemListing | undefined {
    return this.#listings.get(this.#keyOf(account));
  }

  keepListing(account: Account, listing: PaymentSystemListing | undefined): void {
    if (listing) this.#listings.set(this.#keyOf(account), listing);
    else this.#listings.delete(this.#keyOf(account));
  }

  closed({ number }: Account): PaymentSystemListing['closed'] {
    return this.#closed.get(number) ?? new Map();
  }

  close(account: Account, id: number, notice: MoneyNotice): void {
    this.#closed.set(account.number, new Map([...this.closed(account), [id, notice]]));
  }

  /** Gives refused methods another chance, and forgets what may be outdated. */
  reopen(): void {
    this.#closed.clear();
    this.#recent.clear();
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

  /** The broker translates the names of the methods. */
  #keyOf({ number }: Account): string {
    return `${number} ${this.#parts.language()}`;
  }
}
