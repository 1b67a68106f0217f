import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import type { Decimal } from '../../core/decimal';
import type { Logger } from '../../core/log/logger';
import type { CurrencyRate, PaymentAmountRequest } from './currencyRate';

/** State of a conversion. A result is stored with its request, so that it cannot be mistaken for another one's. */
export type ConversionState =
  | { readonly status: 'none'; readonly request?: undefined }
  | { readonly status: 'asking' | 'failed'; readonly request: PaymentAmountRequest }
  | { readonly status: 'done'; readonly request: PaymentAmountRequest; readonly amount: Decimal; readonly rate: CurrencyRate };

interface Sources {
  readonly requestRate: (request: PaymentAmountRequest) => Promise<CurrencyRate>;
  readonly log: Logger;
}

/** Milliseconds after which a rate has to be requested again. */
const lifetime = 120_000;

/** Converts the amount of a form. Each request cancels the previous one. */
export class Conversion {
  readonly state = new BehaviorSubject<ConversionState>({ status: 'none' });
  readonly #sources: Sources;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #askedAt = 0;

  constructor(sources: Sources) {
    this.#sources = sources;
  }

  /** `debounce`: milliseconds to wait for further input. */
  ask(request: PaymentAmountRequest | undefined, debounce = 0): void {
    clearTimeout(this.#timer);
    if (!request) {
      this.state.next({ status: 'none' });
      return;
    }
    this.state.next({ status: 'asking', request });
    this.#timer = setTimeout(() => this.#start(request), debounce);
  }

  /**
   * Ends the debounce and resolves with the result. Without one after `patience`, in milliseconds, the conversion has failed, until the
   * result arrives after all.
   */
  async settle(patience?: number): Promise<ConversionState> {
    const { status, request } = this.state.value;
    if (status === 'asking' && this.#timer !== undefined) this.#start(request);
    const late = patience === undefined ? undefined : setTimeout(() => this.#giveUp(), patience);
    try {
      return await firstValueFrom(this.state.pipe(filter((state) => state.status !== 'asking')), { defaultValue: { status: 'none' } });
    } finally {
      clearTimeout(late);
    }
  }

  get isStale(): boolean {
    // The clock may have been put back.
    return Math.abs(Date.now() - this.#askedAt) > lifetime;
  }

  dispose(): void {
    clearTimeout(this.#timer);
    this.state.complete();
  }

  #giveUp(): void {
    const { status, request } = this.state.value;
    if (status === 'asking') this.state.next({ status: 'failed', request });
  }

  #start(request: PaymentAmountRequest): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#askedAt = Date.now();
    void this.#convert(request);
  }

  async #convert(request: PaymentAmountRequest): Promise<void> {
    const next = await this.#answer(request);
    if (this.state.value.request === request) this.state.next(next);
  }

  async #answer(request: PaymentAmountRequest): Promise<ConversionState> {
    try {
      const rate = await this.#sources.requestRate(request);
      const amount = rate.toAmount;
      return amount?.gt(0) ? { status: 'done', request, amount, rate } : { status: 'failed', request };
    } catch (error) {
      this.#sources.log.exception('An amount cannot be converted', error, '_onPaymentAmountRequestAdded');
      return { status: 'failed', request };
    }
  }
}
