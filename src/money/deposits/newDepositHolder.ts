import { distinctUntilChanged, map, merge, type Observable } from 'rxjs';
import { accountStatus, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { HttpClient } from '../../backend/http/httpClient';
import { parseDecimal } from '../../core/decimal';
import { AppException, type L10NMessage, mapErrorToFailure, SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import { findWebPage } from '../../platform/webPages';
import type { UserService } from '../../session/model/userService';
import type { KYCService } from '../../verification/model/kycService';
import { refusedDepositNotice } from '../../verification/model/moneyRules';
import { Conversion, type ConversionState } from '../model/conversion';
import { readCurrency } from '../model/currency';
import { requestCurrencyRate } from '../model/currencyRate';
import type { TransactionsService } from '../model/transactionsService';
import { approvalChanges } from './approvalChanges';
import { createDeposit, type DepositKycInfo, type DepositOrder } from './createDeposit';
import { depositCheck } from './depositCheck';
import { type DepositDraft, storableValues } from './depositDraft';
import { canConfirmDeposit, type DepositFormData, fieldValuesOf, isDepositFormComplete } from './depositForm';
import { DepositPayment, type PaymentPage } from './depositPayment';
import type { DepositStatusLink } from './depositStatusLink';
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
  readonly transactions: Pick<TransactionsService, 'details' | 'news'>;
  readonly accounts: Pick<AccountsService, 'accounts' | 'figures' | 'refresh'>;
  readonly draft: {
    readonly read: () => DepositDraft | undefined;
    readonly write: (draft: DepositDraft) => void;
    readonly clear: () => void;
  };
  readonly kyc: Pick<KYCService, 'checkLiveness'>;
  readonly users: Pick<UserService, 'user'>;
  readonly openStatusLink: (inspectionId: string) => Pick<DepositStatusLink, 'created' | 'completed' | 'dispose'>;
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

/** One deposit, from the empty form to the payment page. */
export class NewDepositHolder extends StateHolder<DepositEvent, DepositFormData, Services> {
  protected readonly name = 'NewDepositHolder';
  protected override readonly eventSuffix = 'DepositEvent';
  readonly #conversion: Conversion;
  readonly #left = new AbortController();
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
      signals: merge(transactions.news, balances),
      pay: services.pay,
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
      if (draft && (await this.#payment.resume(draft))) return;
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
          notice: systems.closed(account).get(providerId),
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
      if (!data || !paymentCurrency || data.isChangingCurrency || code === data.paymentCurrency?.code) return;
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
      const { data, conversion } = await this.#currentData();
      if (await this.#payment.isEarlierPaid()) return;
      const { provider, fieldValues } = data;
      const { account, client, language } = this.services;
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
      const reply = await createDeposit(client, order, this.#left.signal).catch((error: unknown) => this.#explain(error, order));
      await this.#goOn(reply, data, returnUrl);
    },

    // The obstacle may be gone. The input is kept.
    ApprovalChanged: () => this.changeData({ notice: undefined }),

    // After a pause or a network failure the rate is outdated or missing.
    Woken: () => this.#convert(),
  };

  #convert(debounce = 0): void {
    const { data } = this.state;
    const amount = parseDecimal(data?.amount ?? '');
    const fromCurrency = data?.provider.accountCurrency?.code ?? this.services.account.currency;
    const toCurrency = data?.paymentCurrency?.code;
    const request = amount?.gt(0) && toCurrency ? ({ transactionType: 'deposit', fromCurrency, toCurrency, amount } as const) : undefined;
    this.#conversion.ask(request, debounce);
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
    const { fields } = mapErrorToFailure(error);
    if (fields.size === 0) throw error;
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
    throw error;
  }

  #save(change: Pick<DepositDraft, 'transactionId' | 'isPaying'> = {}): void {
    const { data } = this.state;
    if (!data) return;
    const { amount, paymentCurrency, provider, fieldValues } = data;
    this.services.draft.write({
      ...this.services.draft.read(),
      ...{ amount, currency: paymentCurrency?.code, fieldValues: storableValues(provider, fieldValues) },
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

  async #goOn(reply: DepositKycInfo, data: DepositFormData, returnUrl: string): Promise<void> {
    const { kyc, openStatusLink } = this.services;
    const { kycStatus, inspectionId, inspectionData } = reply;
    if (kycStatus === 'verificationNotNeeded') await this.#pay(reply, data, returnUrl);
    else if (kycStatus === 'documentUploadNeeded') this.#refuse('account_not_verified');
    else if (kycStatus === 'lastLivenessFailed') this.#refuse('restricted');
    else if (inspectionId === undefined || !inspectionData) throw new AppException();
    else {
      // If the user has left the form, the check must not appear on another page.
      const check = async (): Promise<boolean> => !this.isDisposed && (await kyc.checkLiveness(inspectionData, this.#left.signal));
      const outcome = await depositCheck({ link: openStatusLink(inspectionId), check });
      if (outcome?.status === 'passed') await this.#pay(outcome, data, returnUrl);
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

  async #pay(
    { url, transactionId }: Pick<DepositKycInfo, 'url' | 'transactionId'>,
    data: DepositFormData,
    returnUrl: string,
  ): Promise<void> {
    if (!url || !transactionId) throw new AppException({ logged: 'The deposit was accepted without a payment address' });
    if (this.isDisposed) return;
    reportDeposit(this.services.analytics, data);
    await this.#payment.run(transactionId, { url, returnUrl });
  }

  #openTransaction(transactionId: string): void {
    if (this.isDisposed) return;
    this.services.draft.clear();
    this.services.openTransaction(transactionId);
  }
}
