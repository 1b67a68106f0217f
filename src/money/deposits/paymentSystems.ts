import { Subject } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { HttpClient } from '../../backend/http/client';
import { readableList } from '../../core/json';
import type { MoneyNotice } from '../../verification/model/moneyRules';
import {
  type PaymentServiceProvider,
  type PaymentServiceProviderDetails,
  readProvider,
  readProviderDetails,
} from './paymentServiceProvider';

type Account = Pick<TradingAccount, 'number'>;

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly language: () => string;
}

/** The ways to pay money into an account, as the broker offers them. */
export class PaymentSystems {
  /** What the broker said to a deposit may have changed what it offers. */
  readonly changes = new Subject<void>();
  readonly #parts: Parts;
  /** What was asked for ahead, so that a form opens at once. */
  readonly #early = new Map<string, Promise<PaymentServiceProviderDetails>>();
  /** Why the broker refused a way when it was tried, by account and provider. */
  readonly #closed = new Map<string, MoneyNotice>();

  constructor(parts: Parts) {
    this.#parts = parts;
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

  closedBy({ number }: Account, id: number): MoneyNotice | undefined {
    return this.#closed.get(`${number} ${id}`);
  }

  close({ number }: Account, id: number, notice: MoneyNotice): void {
    this.#closed.set(`${number} ${id}`, notice);
  }

  /** Another look may find it open again. */
  reopen(): void {
    this.#closed.clear();
  }

  dispose(): void {
    this.changes.complete();
  }
}
