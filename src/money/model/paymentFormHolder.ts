import { distinctUntilChanged, map, merge, type Observable, Subscription, skip, throttleTime } from 'rxjs';
import { accountAmounts, currencyWord, type MoneyUnit } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import { isOutcomeUnknown } from '../../backend/http/callOutcome';
import type { HttpClient } from '../../backend/http/httpClient';
import { delay } from '../../core/async/delay';
import type { Decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { StateHolder } from '../../core/state/stateHolder';
import { Conversion, type ConversionState } from './conversion';
import { requestCurrencyRate } from './currencyRate';
import { toCurrency } from './moneyUnit';
import type { Payment, PaymentRequest } from './payment';
import { paymentFailure } from './paymentFailure';
import { amountOf, arrivalOf, isAcceptable, isReady, needsRate, type PaymentForm } from './paymentForm';
import { isAccount, type PaymentLimits, requestLimits } from './paymentLimits';
import type { EndedPayment, Payments } from './payments';

export interface PaymentServices {
  readonly client: Pick<HttpClient, 'send'>;
  readonly accounts: Pick<AccountsService, 'accounts' | 'find' | 'figures'>;
  readonly payments: Pick<Payments, 'confirm' | 'showOutcome' | 'isIdempotent'>;
  readonly navigation: Pick<Navigation, 'path' | 'reset' | 'push' | 'replace' | 'pop'>;
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

type Ends<To> = Pick<PaymentForm<To & MoneyUnit>, 'from' | 'to'>;

const noPayment: PaymentLimits = { isAllowed: false, reason: undefined, min: undefined, max: undefined, currency: undefined };
/** Milliseconds between two requests for limits. */
const betweenQuestions = 2000;
/** Milliseconds. The broker checks the amount again, so the payment need not wait for limits that are late. */
const longestCheck = 3000;

/** Base of withdrawals and transfers: updates the limits with the live balance, and converts the typed amount. */
export abstract class PaymentFormHolder<
  Event extends { readonly type: string },
  To extends MoneyUnit,
  Services extends PaymentServices,
> extends StateHolder<Event, PaymentForm<To>, Services> {
  readonly #conversion: Conversion;
  readonly #subscriptions = new Subscription();
  /** The page that will show the accepted payment, once it has replaced this form. */
  #receipt: { readonly path: string; readonly payment: Payment } | undefined;
  #watching: Subscription | undefined;
  /** What would have arrived when the user confirmed, as long as no new rate has come to compare it with. */
  #confirmed: Decimal | undefined;
  #question: { readonly from: unknown; readonly to: unknown; isOutdated: boolean } | undefined;

  constructor(services: Services, kind: PaymentForm['kind'], ends: Ends<To>, first: Event) {
    const start = {
      limits: undefined,
      failure: undefined,
      amount: '',
      conversion: { status: 'none' },
      isArrivalNew: false,
      ended: [],
    } as const;
    super(services, { data: { kind, ...ends, ...start } }, first);
    this.#conversion = new Conversion({ requestRate: (request) => requestCurrencyRate(services.client, request), log: services.log });
    this.#subscriptions.add(this.#conversion.state.subscribe((conversion) => this.#takeConversion(conversion)));
    // After a pause the rate is outdated.
    this.#subscriptions.add(services.wakeUps.subscribe(() => this.#convert(true)));
  }

  override dispose(): void {
    const { payments, navigation } = this.services;
    if (this.#receipt && this.#receipt.path !== navigation.path)
      payments.showOutcome({ state: 'accepted', payment: this.#receipt.payment });
    this.#watching?.unsubscribe();
    this.#subscriptions.unsubscribe();
    this.#conversion.dispose();
    super.dispose();
  }

  /** Keeps the amount, unless the new account uses another unit. */
  protected async choose(ends: Partial<Ends<To>>): Promise<void> {
    this.#confirmed = undefined;
    const { from, amount = '' } = this.state.data ?? {};
    const isSameUnit = !ends.from || (from && currencyWord(ends.from) === currencyWord(from));
    this.changeData({ ...ends, limits: undefined, failure: undefined, amount: isSameUnit ? amount : '' });
    this.#convert();
    await this.loadLimits();
  }

  protected async loadLimits(): Promise<void> {
    this.changeData({ failure: undefined });
    this.#watch();
    await this.#askLimits();
  }

  protected changeAmount(amount: string): void {
    if (amount !== this.state.data?.amount) this.#confirmed = undefined;
    this.changeData({ amount, isArrivalNew: false });
    this.#convert();
  }

  /** The order to send; undefined if the form is invalid. */
  protected get order(): (Ends<To> & { readonly amount: Decimal }) | undefined {
    const form = this.state.data;
    return form && isReady(form) ? { from: form.from, to: form.to, amount: amountOf(form) } : undefined;
  }

  /** Resolves with the answer to an accepted payment. Otherwise the form shows why, or a message if the user has left it. */
  protected async pay<Answer>(request: PaymentRequest<Answer>): Promise<Answer> {
    const { payments } = this.services;
    const arrival = this.state.data && arrivalOf(this.state.data);
    if (arrival?.status !== 'done') throw new SubmitCancelled();
    const isSame = ({ payment }: EndedPayment): boolean => isEqual(payment.body, request.payment.body);
    const retryOf = this.state.data?.ended.find((each) => each.state === 'unclear' && isSame(each));
    const hasReceipt = this.state.data && isAccount(this.state.data.from);
    let isStillRight = true;
    const check = async (): Promise<boolean> => {
      isStillRight = await this.#check(arrival.amount);
      return isStillRight;
    };
    const outcome = await payments.confirm({ ...request, hasReceipt }, check, retryOf);
    if (this.isDisposed) {
      payments.showOutcome(outcome);
      throw new SubmitCancelled();
    }
    // Nothing was sent, and the form shows why.
    if (outcome.state === 'refused' && outcome.failure === undefined) throw new SubmitCancelled();
    const isOpen = outcome.state === 'unclear' || outcome.acceptedBefore !== undefined;
    const others = this.state.data?.ended.filter((each) => !isSame(each)) ?? [];
    this.changeData({ ended: isOpen ? [...others, outcome] : others });
    if (outcome.failure !== undefined && !isOutcomeUnknown(outcome.failure)) throw paymentFailure(outcome);
    // Who taps until something happens would pay again. A payment that is not right any more was not sent, and the form shows why.
    if (outcome.acceptedBefore || (isOpen && isStillRight && !payments.isIdempotent)) this.changeAmount('');
    if ('answer' in outcome && !isOpen) return outcome.answer;
    throw new SubmitCancelled();
  }

  /** The form is not needed any more: "Back" leads to the page below it. Whoever goes back before the receipt appears gets a message. */
  protected openReceipt(location: string, payment: Payment): void {
    this.#receipt = { path: location.replace(/\?.*/, ''), payment };
    this.services.navigation.replace(location, payment);
  }

  /** If the limits or the amount that arrives have changed since the user saw them, they have to confirm again. */
  async #check(shown: Decimal): Promise<boolean> {
    this.#confirmed = undefined;
    this.changeData({ isArrivalNew: false });
    if (this.#conversion.isStale) this.#convert(true);
    await Promise.all([Promise.race([this.#askLimits(), delay(longestCheck)]), this.#conversion.settle()]);
    const current = this.state.data && arrivalOf(this.state.data);
    if (current?.status !== 'done' || this.isDisposed) {
      this.#confirmed = shown;
      return false;
    }
    const isArrivalNew = !current.amount.eq(shown);
    this.changeData({ isArrivalNew });
    return !isArrivalNew;
  }

  #takeConversion(conversion: ConversionState): void {
    this.changeData({ conversion });
    const arrival = this.#confirmed && this.state.data && arrivalOf(this.state.data);
    if (arrival?.status !== 'done') return;
    this.changeData({ isArrivalNew: !this.#confirmed?.eq(arrival.amount) });
    this.#confirmed = undefined;
  }

  /** If the balance changes during the request, the response may be outdated, so the request is repeated. */
  async #askLimits(): Promise<void> {
    const form = this.state.data;
    if (!form) return;
    const { from, to } = form;
    if (this.#question?.from === from && this.#question.to === to) {
      this.#question.isOutdated = true;
      return;
    }
    const question = { from, to, isOutdated: true };
    this.#question = question;
    while (question.isOutdated && this.#question === question && !this.isDisposed) {
      question.isOutdated = false;
      await this.#takeLimits(form);
    }
    if (this.#question === question) this.#question = undefined;
  }

  async #takeLimits(form: PaymentForm): Promise<void> {
    const { kind, from, to } = form;
    const isStill = (): boolean => this.state.data?.from === from && this.state.data.to === to;
    try {
      const limits = await this.#limitsOf(form);
      if (!isStill()) return;
      this.changeData({ limits, failure: undefined });
      this.#convert();
    } catch (failure) {
      this.log.exception('The limits cannot be loaded', failure, kind);
      // Keeps the previous limits: the broker checks the amount again.
      if (isStill() && !this.state.data?.limits) this.changeData({ failure });
    }
  }

  async #limitsOf({ kind, from, to }: PaymentForm): Promise<PaymentLimits> {
    const receiver = isAccount(to) ? to : undefined;
    const accounts = [from, to].filter(isAccount).map((account) => this.services.accounts.find(account.id) ?? account);
    if (kind === 'transfer' && accounts.some(({ enabled }) => !enabled)) return noPayment;
    return requestLimits(this.services.client, { kind, from, ...(receiver && { to: receiver }) });
  }

  /** Reloads the limits when the balance or the state of an account changes, but not with each price like the free margin. */
  #watch(): void {
    const { accounts } = this.services;
    const ends = [this.state.data?.from, this.state.data?.to].flatMap((end) => (end && isAccount(end) ? [end] : []));
    const facts = (): string =>
      ends
        .map((end) => {
          const { balance } = accountAmounts(accounts.find(end.id) ?? end, accounts.figures(end.id).value);
          const { enabled, readOnly, isArchived } = accounts.find(end.id) ?? end;
          return end === this.state.data?.from ? [balance, enabled, readOnly, isArchived] : [enabled, readOnly, isArchived];
        })
        .join();
    this.#watching?.unsubscribe();
    this.#watching = merge(accounts.accounts, ...ends.map(({ id }) => accounts.figures(id)))
      .pipe(map(facts), distinctUntilChanged(), skip(1), throttleTime(betweenQuestions, undefined, { leading: true, trailing: true }))
      .subscribe(() => void this.#askLimits());
  }

  #convert(isAnew = false): void {
    const form = this.state.data;
    if (!form || !needsRate(form) || !isAcceptable(form)) {
      this.#conversion.ask(undefined);
      return;
    }
    const amount = toCurrency(amountOf(form), form.from);
    const { request, status } = this.#conversion.state.value;
    if (request?.amount.eq(amount) && status !== 'failed' && !isAnew) return;
    this.#conversion.ask({ transactionType: 'withdraw', fromCurrency: form.from.currency, toCurrency: form.to.currency, amount });
  }
}
