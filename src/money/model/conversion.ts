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
/** Milliseconds. Nothing can be confirmed without a rate, so a late one counts as failed until it arrives. */
const longestWait = 7000;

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

  /** Ends the debounce and resolves with the result. */
  async settle(): Promise<ConversionState> {
    const { status, request } = this.state.value;
    if (status === 'asking' && this.#timer !== undefined) this.#start(request);
    return firstValueFrom(this.state.pipe(filter((state) => state.status !== 'asking')), { defaultValue: { status: 'none' } });
  }

  get isStale(): boolean {
    // The clock may have been put back.
    return Math.abs(Date.now() - this.#askedAt) > lifetime;
  }

  dispose(): void {
    clearTimeout(this.#timer);
    this.state.complete();
  }

  #start(request: PaymentAmountRequest): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#askedAt = Date.now();
    void this.#convert(request);
  }

  async #convert(request: PaymentAmountRequest): Promise<void> {
    const late = setTimeout(() => this.#take({ status: 'failed', request }), longestWait);
    const next = await this.#answer(request);
    clearTimeout(late);
    this.#take(next);
  }

  #take(next: ConversionState): void {
    if (this.state.value.request === next.request) this.state.next(next);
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
