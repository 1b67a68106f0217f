import { BehaviorSubject, type Observable, Subscription } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import type { ApiRequest } from '../../backend/http/request';
import type { SecureStore } from '../../backend/storage/secureStore';
import { dedupe } from '../../core/async/dedupe';
import { type Decimal, zero } from '../../core/decimal';
import type { Logger } from '../../core/log/logger';
import { readableList, required } from '../../core/wire/json';
import { activeAccountKey } from '../../session/model/authService';
import { type AccountEvent, type AccountFigures, accountAmounts, readAccount, type TradingAccount } from './account';

export const accountsRequest: ApiRequest = {
  area: 'trading-accounts',
  path: 'items',
  version: 'v4',
  bearer: 'user',
  refresh: true,
  timeLimit: 15_000,
};

export const readAccounts = (json: unknown): readonly TradingAccount[] =>
  readableList(json, (item) => (item === null ? [] : [readAccount(item)]), 'items').flat();

/** The chosen account if it exists, else the first live one, else the first. */
export const chooseAccount = (accounts: readonly TradingAccount[], chosen: string | undefined): TradingAccount | undefined =>
  accounts.find(({ id }) => id === chosen) ?? accounts.find(({ isDemo }) => !isDemo) ?? accounts[0];

type AccountSwitch = Extract<AccountEvent, { readonly type: 'account' }>;

interface AccountTotals {
  readonly balance: Decimal;
  readonly equity: Decimal;
}

/** Owns the list of trading accounts and the selected one. */
export class AccountsService {
  /** Empty until the first load. Emits when the list or the state of an account changes, not on new amounts. */
  readonly accounts = new BehaviorSubject<readonly TradingAccount[]>([]);
  readonly active = new BehaviorSubject<TradingAccount | undefined>(undefined);
  /** Totals of all live accounts. Cent accounts are converted. */
  readonly totals = new BehaviorSubject<AccountTotals>({ balance: zero, equity: zero });

  #isWhole = true;
  /** An account's state has changed since the last request. */
  #isOutdated = false;
  readonly #figures = new Map<string, BehaviorSubject<AccountFigures | undefined>>();
  readonly #sources = new Subscription();
  readonly #client: Pick<HttpClient, 'send'>;
  readonly #store: Pick<SecureStore, 'read' | 'write' | 'remove'>;
  readonly #log: Logger;

  constructor(client: Pick<HttpClient, 'send'>, store: Pick<SecureStore, 'read' | 'write' | 'remove'>, log: Logger) {
    this.#client = client;
    this.#store = store;
    this.#log = log;
  }

  find = (id: string | undefined): TradingAccount | undefined => this.accounts.value.find((account) => account.id === id);

  /** Live amounts of an account; undefined until its connection has sent them. */
  figures(accountId: string): BehaviorSubject<AccountFigures | undefined> {
    let figures = this.#figures.get(accountId);
    if (!figures) {
      figures = new BehaviorSubject<AccountFigures | undefined>(undefined);
      this.#figures.set(accountId, figures);
    }
    return figures;
  }

  /** False if the broker sent accounts that this version cannot read: a missing account may exist. */
  get isWhole(): boolean {
    return this.#isWhole;
  }

  /** Reloads the list. The selected account stays if it still exists. */
  readonly refresh = dedupe(() => this.#refresh());

  select = (id: string): void => {
    const account = this.find(id);
    if (account && account.id !== this.active.value?.id) this.#choose(account);
  };

  /** Adds and selects a new account at once, even if the next request for the list fails. */
  adopt(account: TradingAccount): void {
    if (!this.find(account.id)) this.#publish([...this.accounts.value, account]);
    this.select(account.id);
  }

  /** Applies messages of the trading server: amounts, and accounts that are disabled or read-only. */
  follow(events: Observable<AccountEvent>): void {
    this.#sources.add(
      events.subscribe((event) => {
        if (event.type === 'figures' && this.find(event.accountId)) {
          this.figures(event.accountId).next(event.figures);
          this.#total();
        }
        if (event.type === 'account' && this.#switch(event)) void this.#learnAllowed(event);
      }),
    );
  }

  dispose(): void {
    this.#sources.unsubscribe();
    this.accounts.complete();
    this.active.complete();
    this.totals.complete();
    for (const figures of this.#figures.values()) figures.complete();
  }

  async #refresh(): Promise<void> {
    const before = this.accounts.value;
    const told = new Map([...this.#figures].map(([id, { value }]) => [id, value]));
    this.#isOutdated = false;
    const listed = await this.#client.send(accountsRequest, (json) => {
      const readable = readAccounts(json);
      this.#isWhole = readable.length === required(json, 'list').length;
      return readable;
    });
    if (this.#isOutdated) return this.#refresh();
    const chosen = this.active.value?.id ?? (await this.#stored());
    // Figures that arrived during the request are newer than the list.
    for (const account of listed) if (this.#figures.get(account.id)?.value === told.get(account.id)) this.#refreshFigures(account);
    const adopted = this.accounts.value.filter(({ id }) => ![...before, ...listed].some((each) => each.id === id));
    const accounts = [...listed, ...adopted];
    this.#publish(accounts);
    const next = chooseAccount(accounts, chosen);
    if (next?.id === chosen) this.active.next(next);
    else this.#choose(next);
  }

  /** Other permissions, such as deposits, are only in the list. */
  async #learnAllowed(event: AccountSwitch): Promise<void> {
    this.#isOutdated = true;
    try {
      await this.refresh();
      this.#switch(event);
    } catch (error) {
      this.#log.exception('What an account allows stays as it was', error, 'AccountsService');
    }
  }

  /** False if nothing has changed. */
  #switch({ accountId: id, enabled, readOnly }: AccountSwitch): boolean {
    const account = this.find(id);
    if (!account || (account.enabled === enabled && account.readOnly === readOnly)) return false;
    const changed = { ...account, enabled, readOnly };
    this.#publish(this.accounts.value.map((each) => (each === account ? changed : each)));
    if (this.active.value?.id === id) this.active.next(changed);
    return true;
  }

  #publish(accounts: readonly TradingAccount[]): void {
    this.accounts.next(accounts);
    this.#total();
  }

  /** While the connection is down, the requested list is newer than the last figures. */
  #refreshFigures(account: TradingAccount): void {
    const figures = this.#figures.get(account.id);
    if (!figures?.value) return;
    const { balance, equity, freeMargin: marginFree, leverage } = account;
    figures.next({
      ...figures.value,
      ...(balance && { balance }),
      ...(equity && { equity }),
      ...(marginFree && { marginFree }),
      ...(leverage !== undefined && { leverage }),
    });
  }

  #total(): void {
    let balance = zero;
    let equity = zero;
    for (const account of this.accounts.value) {
      if (account.isDemo) continue;
      const amounts = accountAmounts(account, this.#figures.get(account.id)?.value);
      const unit = account.type === 'cent' ? 100 : 1;
      balance = balance.plus((amounts.balance ?? zero).div(unit));
      equity = equity.plus((amounts.equity ?? zero).div(unit));
    }
    const last = this.totals.value;
    if (!balance.eq(last.balance) || !equity.eq(last.equity)) this.totals.next({ balance, equity });
  }

  #choose(account: TradingAccount | undefined): void {
    this.active.next(account);
    void this.#keep(account?.id);
  }

  async #stored(): Promise<string | undefined> {
    try {
      return await this.#store.read(activeAccountKey);
    } catch (error) {
      this.#log.exception('The selected account cannot be read', error, 'AccountsService');
      return undefined;
    }
  }

  async #keep(id: string | undefined): Promise<void> {
    try {
      await (id === undefined ? this.#store.remove(activeAccountKey) : this.#store.write(activeAccountKey, id));
    } catch (error) {
      // The selection then lasts until the app closes.
      this.#log.exception('The selected account cannot be kept', error, 'AccountsService');
    }
  }
}
