import { distinctUntilChanged, map, merge, type Observable } from 'rxjs';
import { accountStatus, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { HttpClient } from '../../backend/http/httpClient';
import { RequestIds } from '../../backend/http/requestIds';
import { parseDecimal } from '../../core/decimal';
import { AppException, type L10NMessage, SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { findWebPage } from '../../platform/webPages';
import type { UserService } from '../../session/model/userService';
import type { KYCService } from '../../verification/model/kycService';
import { type MoneyNotice, noPaymentSystems, refusedDepositNotice } from '../../verification/model/moneyRules';
import { Conversion, type ConversionState } from '../model/conversion';
import { readCurrency } from '../model/currency';
import { requestCurrencyRate } from '../model/currencyRate';
import type { TransactionsService } from '../model/transactionsService';
import { approvalChanges } from './approvalChanges';
import { createDeposit, type DepositKycInfo, type DepositOrder } from './createDeposit';
import { type DepositDraft, storableValues } from './depositDraft';
import { canConfirmDeposit, type DepositFormData, fieldValuesOf, isDepositFormComplete } from './depositForm';
import { DepositPayment, type PaymentPage } from './depositPayment';
import type { LivenessChecks, RequestedDeposit } from './livenessChecks';
import { needsTab } from './needsTab';
import type { OpenDeposits } from './openDeposits';
import type { PaymentServiceProvider } from './paymentServiceProvider';
import type { PaymentSystems } from './paymentSystems';
import { reportDeposit } from './reportDeposit';

type DepositEvent =
  | { readonly type: 'Load' }
  /** `isTyped`: the user may still be typing. */
  | { readonly type: 'AmountChanged'; readonly amount: string; readonly isTyped: boolean }
  | { readonly type: 'ConversionChanged'; readonly conversion: ConversionState }
  | { readonly type: 'CurrencyChanged'; readonly code: string }
  | { readonly type: 'CustomFieldChanged'; readonly fieldValues: Readonly<Record<string, string>> }
  | { readonly type: 'ConfirmButtonPushed' }
  | { readonly type: 'ApprovalChanged' }
  | { readonly type: 'Woken' };

interface Services {
  /** Receives the money, whichever account is selected elsewhere. */
  readonly account: TradingAccount;
  readonly providerId: number;
  readonly systems: PaymentSystems;
  readonly client: Pick<HttpClient, 'send'>;
  readonly transactions: Pick<TransactionsService, 'details' | 'changes'>;
  readonly accounts: Pick<AccountsService, 'accounts' | 'figures' | 'refresh'>;
  readonly draft: {
    readonly read: () => DepositDraft | undefined;
    readonly write: (draft: DepositDraft) => void;
    readonly clear: () => void;
  };
  readonly kyc: Pick<KYCService, 'depositNotice'>;
  readonly configuration: Pick<RemoteConfiguration, 'list'>;
  readonly users: Pick<UserService, 'user'>;
  readonly checks: Pick<LivenessChecks, 'finished' | 'run'>;
  readonly journal: Pick<OpenDeposits, 'add' | 'leave' | 'showReceipt' | 'remove'>;
  /** Shows the payment page. Resolves with whether it reached its end by itself. */
  readonly pay: (page: PaymentPage) => Promise<boolean>;
  readonly openTransaction: (transactionId: string) => void;
  readonly language: () => string;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

const accountDisabled: L10NMessage = { l10NKey: 'terminal_trading_account_disabled', defaultValue: 'Trading account disabled' };

/** Debounce in milliseconds before a typed amount is converted. */
const typingPause = 1000;
/** Milliseconds after which the user is told that the broker has not responded yet. */
const usualWait = 8000;

/** One deposit, from the empty form to the payment page. */
export class NewDepositHolder extends StateHolder<DepositEvent, DepositFormData, Services> {
  protected readonly name = 'DepositBloc';
  protected override readonly eventSuffix = 'DepositEvent';
  readonly #conversion: Conversion;
  readonly #left = new AbortController();
  readonly #requestIds = new RequestIds();
  readonly #payment: DepositPayment;
  #returnUrl: Promise<string> | undefined;

  constructor(services: Services) {
    super(services, { isLoading: true }, { type: 'Load' });
    const { client, log, transactions, accounts, account } = services;
    this.#conversion = new Conversion({ requestRate: (request) => requestCurrencyRate(client, request), log });
    const balances = accounts.figures(account.id).pipe(
      map((figures) => figures?.balance.toFixed()),
      distinctUntilChanged(),
    );
    this.#payment = new DepositPayment({
      transactions,
      signals: merge(transactions.changes, balances),
      pay: services.pay,
      journal: services.journal,
      accountId: account.id,
      save: (part) => this.#save(part),
      open: (transactionId) => this.#openTransaction(transactionId),
      log,
    });
    this.follow(this.#conversion.state, (conversion) => ({ type: 'ConversionChanged', conversion }));
    this.follow(approvalChanges(services.users), () => ({ type: 'ApprovalChanged' }));
    this.follow(services.wakeUps, () => ({ type: 'Woken' }));
  }

  override dispose(): void {
    this.#left.abort();
    this.#conversion.dispose();
    this.#payment.dispose();
    super.dispose();
  }

  protected readonly handlers: Handlers<DepositEvent> = {
    Load: async () => {
      const { account, providerId, systems } = this.services;
      if (!this.state.data) this.change({ isLoading: true });
      // Prefetched, so that the submit does not have to wait for it.
      this.#findReturnUrl().catch(() => undefined);
      const draft = this.services.draft.read();
      if (draft) void this.#payment.resume(draft);
      const start = await systems.details(account, providerId);
      const currency = start.paymentCurrencies.find(({ code }) => code === draft?.currency);
      const usual = start.defaultPaymentCurrency ?? start.paymentCurrencies[0] ?? start.accountCurrency;
      const isOther = currency !== undefined && currency.code !== usual?.code;
      const provider = isOther ? await systems.details(account, providerId, currency.code) : start;
      this.change({
        isLoading: false,
        data: {
          provider,
          paymentCurrency: currency ?? usual,
          amount: draft?.amount ?? '',
          conversion: this.#conversion.state.value,
          isChangingCurrency: false,
          fieldValues: fieldValuesOf(provider, draft?.fieldValues),
          isPriceNew: false,
          isLate: false,
          notice: await this.#obstacle(provider),
        },
      });
      this.#convert();
    },

    AmountChanged: ({ amount, isTyped }) => {
      this.changeData({ amount, isPriceNew: false });
      this.#convert(isTyped ? typingPause : 0);
      this.#save();
    },

    ConversionChanged: ({ conversion }) => this.changeData({ conversion }),

    CurrencyChanged: async ({ code }) => {
      const { data } = this.state;
      const paymentCurrency = readCurrency(code);
      if (!data || !paymentCurrency || data.isChangingCurrency || code === data.paymentCurrency.code) return;
      const { account, providerId, systems } = this.services;
      this.changeData({ paymentCurrency, isChangingCurrency: true, isPriceNew: false });
      this.#convert();
      try {
        const provider = await systems.details(account, providerId, code);
        const fieldValues = fieldValuesOf(provider, this.state.data?.fieldValues);
        this.changeData({ provider, fieldValues, isChangingCurrency: false });
        this.#save();
      } catch (error) {
        this.changeData({ paymentCurrency: data.paymentCurrency, isChangingCurrency: false });
        this.#convert();
        throw error;
      }
    },

    CustomFieldChanged: ({ fieldValues }) => {
      const { data } = this.state;
      if (data) this.changeData({ fieldValues: { ...data.fieldValues, ...fieldValues } });
      this.#save();
    },

    ConfirmButtonPushed: async () => {
      try {
        const deposit = await this.#wait(() => this.#request());
        if (deposit) await this.#goOn(deposit);
      } catch (error) {
        throw this.isDisposed ? new SubmitCancelled() : error;
      }
    },

    // The obstacle may be gone. The input is kept.
    ApprovalChanged: async () => {
      const { data } = this.state;
      if (data) this.changeData({ notice: await this.#obstacle(data.provider) });
    },

    // After a pause or a network failure the rate is outdated or missing.
    Woken: () => this.#convert(),
  };

  /** Like the list of methods, which a form can bypass: it may be opened by its address. */
  async #obstacle(provider: PaymentServiceProvider): Promise<MoneyNotice | undefined> {
    const { account, kyc, configuration, systems } = this.services;
    const notice = await kyc.depositNotice();
    if (notice) return notice;
    const isForbidden = configuration.list('forbidden_deposit_category_ids').includes(String(provider.category.id));
    return isForbidden ? noPaymentSystems : systems.closed(account).get(provider.id);
  }

  /** Tells the user when the broker takes long. */
  readonly #wait = async <Result>(work: () => Promise<Result>): Promise<Result> => {
    const timer = setTimeout(() => this.changeData({ isLate: true }), usualWait);
    try {
      return await work();
    } finally {
      clearTimeout(timer);
      this.changeData({ isLate: false });
    }
  };

  /** Undefined if an earlier deposit was paid in the meantime: it is shown instead. */
  async #request(): Promise<RequestedDeposit | undefined> {
    const { account, client, language, checks } = this.services;
    const checked = this.state.data && checks.finished({ account, data: this.state.data });
    if (checked) {
      // The deposit exists already, at the price that the user confirmed then.
      this.changeData({ conversion: checked.data.conversion });
      return (await this.#payment.isEarlierPaid()) ? undefined : checked;
    }
    const { data, conversion } = await this.#currentData();
    if (await this.#payment.isEarlierPaid()) return undefined;
    const { provider, fieldValues } = data;
    const { request, amount: paymentAmount } = conversion;
    const returnUrl = await this.#findReturnUrl();
    const order = {
      pspId: provider.id,
      account,
      paymentAmount,
      paymentCurrency: request.toCurrency,
      accountAmount: request.amount,
      accountCurrency: request.fromCurrency,
      pspFields: fieldValues,
      returnUrl,
      language: language(),
    };
    const send = (requestId: string) => createDeposit(client, order, { requestId, signal: this.#left.signal });
    const reply = await this.#requestIds.use(order, send).catch((error: unknown) => this.#explain(error, order));
    return { account, reply, data: { ...data, conversion }, returnUrl };
  }

  #convert(debounce = 0): void {
    const { data } = this.state;
    const amount = parseDecimal(data?.amount ?? '');
    if (!data || !amount?.gt(0)) {
      this.#conversion.ask(undefined);
      return;
    }
    const [fromCurrency, toCurrency] = [data.provider.accountCurrency.code, data.paymentCurrency.code];
    this.#conversion.ask({ transactionType: 'deposit', fromCurrency, toCurrency, amount }, debounce);
  }

  /** Waits for the amount to pay. If it has changed since the user saw it, they have to confirm again. */
  async #currentData(): Promise<{ readonly data: DepositFormData; readonly conversion: ConversionState & { readonly status: 'done' } }> {
    const shown = this.state.data;
    if (!shown || !canConfirmDeposit(shown)) throw new SubmitCancelled();
    this.changeData({ isPriceNew: false });
    if (this.#conversion.isStale) this.#convert();
    const conversion = await this.#conversion.settle();
    const { data } = this.state;
    if (conversion.status !== 'done' || !data || !isDepositFormComplete({ ...data, conversion })) throw new SubmitCancelled();
    if (shown.conversion.status === 'done' && !conversion.amount.eq(shown.conversion.amount)) this.#askAgain();
    return { data, conversion };
  }

  #askAgain(): never {
    this.changeData({ isPriceNew: true });
    throw new SubmitCancelled();
  }

  /** The rate, the limits or the account have changed: shows the new ones where they explain the error. */
  async #explain(error: unknown, { paymentAmount, paymentCurrency }: DepositOrder): Promise<never> {
    const failure = this.#payment.explain(error);
    const { fields } = failure;
    if (fields.size === 0) throw failure;
    const { account, accounts, providerId, systems } = this.services;
    this.#convert();
    const [conversion, provider] = await Promise.all([
      this.#conversion.settle(),
      systems.details(account, providerId, paymentCurrency).catch(() => undefined),
      accounts.refresh().catch(() => undefined),
    ]);
    if (provider) this.changeData({ provider });
    if (fields.has('paymentAmount') && conversion.status === 'done' && !conversion.amount.eq(paymentAmount)) this.#askAgain();
    const current = accounts.accounts.value.find(({ id }) => id === account.id);
    // The form names the obstacle beside the account.
    if (!current || accountStatus(current) !== 'enabled') throw new SubmitCancelled();
    if (fields.has('tradingAccountNumber')) throw new AppException({ message: accountDisabled, cause: error });
    throw failure;
  }

  #save(change: Pick<DepositDraft, 'transactionId' | 'isPaying'> = {}): void {
    const { data } = this.state;
    if (!data) return;
    const { amount, paymentCurrency, provider, fieldValues } = data;
    this.services.draft.write({
      ...this.services.draft.read(),
      amount,
      currency: paymentCurrency.code,
      fieldValues: storableValues(provider, fieldValues),
      ...change,
    });
  }

  /** Where the payment page returns to, whatever the result. */
  #findReturnUrl(): Promise<string> {
    if (!this.#returnUrl) {
      const url = findWebPage(this.services.client, 'portal');
      url.catch(() => {
        this.#returnUrl = undefined;
      });
      this.#returnUrl = url;
    }
    return this.#returnUrl;
  }

  async #goOn(deposit: RequestedDeposit): Promise<void> {
    const { kycStatus } = deposit.reply;
    if (kycStatus === 'verificationNotNeeded') await this.#pay(deposit.reply, deposit);
    else if (kycStatus === 'documentUploadNeeded') this.#refuse('account_not_verified');
    else if (kycStatus === 'lastLivenessFailed') this.#refuse('restricted');
    else {
      const outcome = await this.services.checks.run(deposit, { left: this.#left.signal, wait: this.#wait });
      if (outcome?.status === 'passed') await this.#pay(outcome, deposit);
      else if (outcome) this.#refuse('restricted');
      else throw new SubmitCancelled();
    }
  }

  #refuse(reason: 'account_not_verified' | 'restricted'): never {
    const { account, providerId, users, systems } = this.services;
    const notice = refusedDepositNotice(reason, users.user.value);
    this.changeData({ notice });
    // Missing documents block the method until they are sent. A failed check can be repeated.
    if (reason === 'account_not_verified') systems.close(account, providerId, notice);
    systems.change();
    throw new SubmitCancelled();
  }

  async #pay({ url, transactionId }: Pick<DepositKycInfo, 'url' | 'transactionId'>, deposit: RequestedDeposit): Promise<void> {
    const { data, reply, returnUrl } = deposit;
    if (!url || !transactionId) throw new AppException({ logged: 'The deposit was accepted without a payment address' });
    if (this.isDisposed) return;
    reportDeposit(this.services.analytics, data);
    await this.#payment.run(transactionId, { url, returnUrl, isFramed: !needsTab(url, reply.isFramed) });
  }

  #openTransaction(transactionId: string): void {
    if (this.isDisposed) return;
    this.services.draft.clear();
    this.services.openTransaction(transactionId);
  }
}
