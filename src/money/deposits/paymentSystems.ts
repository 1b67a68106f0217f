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

/** What an account is offered. */
export interface PaymentSystemListing {
  readonly groups: readonly PaymentSystemGroup[];
  /** What the providers say of themselves, by their ids, as far as it is known. */
  readonly descriptions: ReadonlyMap<number, L10NMessage>;
  /** Ways that the broker refused when they were tried, and why. */
  readonly closed: ReadonlyMap<number, MoneyNotice>;
}

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly users: Pick<UserService, 'user'>;
  readonly language: () => string;
}

/** The ways to pay money into an account, as the broker offers them. */
export class PaymentSystems {
  /** The broker may offer something else than before: it has answered a deposit, or thinks otherwise of the client. */
  readonly changes = new Subject<void>();
  readonly #parts: Parts;
  readonly #approval: Subscription;
  /** What was asked for ahead, so that a form opens at once. */
  readonly #early = new Map<string, Promise<PaymentServiceProviderDetails>>();
  /** What the broker refused when it was tried, by account. */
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
        refresh: true,
        query: { tradingAccountNumber: number, language: this.#parts.language() },
      },
      (json) => readableList(json, readProvider, 'psps'),
    );
  }

  /** With what the way to pay asks for; in another currency it may ask for something else. */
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
        refresh: true,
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

  /** What was offered last, for the time until the broker answers anew. */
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

  /** Another look may find it open again. */
  reopen(): void {
    this.#closed.clear();
  }

  /** What is known of the offers holds no longer. */
  change(): void {
    this.#listings.clear();
    this.changes.next();
  }

  dispose(): void {
    this.#approval.unsubscribe();
    this.changes.complete();
  }
}
