import { BehaviorSubject, type Observable, Subject, Subscription } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import type { ApiRequest } from '../../backend/http/request';
import type { SecureStore } from '../../backend/storage/secureStore';
import { dedupe } from '../../core/async/dedupe';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { readableList } from '../../core/wire/json';
import { activeAccountKey } from '../../session/model/authService';
import { type AccountEvent, type AccountFigures, accountStatus, readAccount, type TradingAccount } from './account';
import { type AccountTotal, accountTotals } from './accountTotals';

export const accountsRequest: ApiRequest = { area: 'trading-accounts', path: 'items', version: 'v4', bearer: 'user' };

export const readAccounts = (json: unknown) => readableList(json, readAccount, 'items');

/** Accounts that can be used, those without restrictions first. */
const usableOf = (accounts: readonly TradingAccount[]): readonly TradingAccount[] => {
  const isFree = (account: TradingAccount): boolean => accountStatus(account) === 'enabled';
  return [...accounts.filter(isFree), ...accounts.filter((account) => !isFree(account) && !account.isArchived)];
};

/** The account to start with until the user selects one: live before demo, archived ones last. */
export function firstAccount(accounts: readonly TradingAccount[]): TradingAccount | undefined {
  const usable = usableOf(accounts);
  return usable.find(({ isDemo }) => !isDemo) ?? usable[0] ?? accounts[0];
}

/** The account that takes the place of an archived one. A demo account is never replaced by a live one. */
function successorOf({ isDemo }: TradingAccount, accounts: readonly TradingAccount[]): TradingAccount | undefined {
  const usable = usableOf(accounts);
  return usable.find((account) => account.isDemo === isDemo) ?? usable.find((account) => account.isDemo);
}

type AccountSwitch = Extract<AccountEvent, { readonly type: 'account' }>;

/** Owns the list of trading accounts, the selected one and the active one. */
export class AccountsService {
  /** Empty until the first load. Emits when the list or the state of an account changes, not on new amounts. */
  readonly accounts = new BehaviorSubject<readonly TradingAccount[]>([]);
  /**
   * The selected account. Only the user changes it, except when the account was archived. It is kept while the broker does not
   * list the account.
   */
  readonly selectedId = new BehaviorSubject<string | undefined>(undefined);
  /** The account of the current page, used by everything that trades; undefined while the broker does not list it. */
  readonly active = new BehaviorSubject<TradingAccount | undefined>(undefined);
  /** Emits when the user selects an account: the current page switches to it. */
  readonly selections = new Subject<string>();
  /** Emits accounts in use that were archived, disabled or set to read-only. */
  readonly restrictions = new Subject<TradingAccount>();
  /** Totals of all live accounts by currency; undefined if an account could not be read. */
  readonly totals = new BehaviorSubject<readonly AccountTotal[] | undefined>([]);

  #isWhole = true;
  /** An account's state has changed since the last request. */
  #isOutdated = false;
  /** Account of the last page that named one. */
  #viewedId: string | undefined;
  readonly #figures = new Map<string, BehaviorSubject<AccountFigures | undefined>>();
  readonly #subscriptions = new Subscription();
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

  /** Reloads the list. The selected account stays unless it was archived. */
  readonly refresh = dedupe(() => this.#refresh());

  /** For choices made by the user. */
  select = (id: string): void => {
    if (!this.find(id)) return;
    if (id !== this.selectedId.value) this.#choose(id);
    this.view(id);
    this.selections.next(id);
  };

  /** Makes the account of the current page active. The selected account stays. */
  view(id: string): void {
    this.#viewedId = id;
    this.#activate();
  }

  /** Adds a new account without waiting for the next refresh. */
  add(account: TradingAccount): void {
    if (!this.find(account.id)) this.#publish([...this.accounts.value, account]);
  }

  /** Applies messages of the trading server: amounts, and accounts that are disabled or read-only. */
  follow(events: Observable<AccountEvent>): void {
    this.#subscriptions.add(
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
    this.#subscriptions.unsubscribe();
    this.accounts.complete();
    this.selectedId.complete();
    this.active.complete();
    this.selections.complete();
    this.restrictions.complete();
    this.totals.complete();
    for (const figures of this.#figures.values()) figures.complete();
  }

  async #refresh(): Promise<void> {
    const before = this.accounts.value;
    const known = new Map([...this.#figures].map(([id, { value }]) => [id, value]));
    this.#isOutdated = false;
    const listed = await this.#client.send(accountsRequest, readAccounts);
    this.#isWhole = !listed.failures;
    if (this.#isOutdated) return this.#refresh();
    const selectedId = this.selectedId.value ?? (await this.#stored());
    // Figures that arrived during the request are newer than the list.
    for (const account of listed) if (this.#figures.get(account.id)?.value === known.get(account.id)) this.#refreshFigures(account);
    const added = this.accounts.value.filter(({ id }) => ![...before, ...listed].some((each) => each.id === id));
    this.#publish([...listed, ...added]);
    this.#keepSelected(selectedId);
  }

  /** An account that is missing from the list stays selected: another one must never take its place unnoticed. */
  #keepSelected(id: string | undefined): void {
    const accounts = this.accounts.value;
    const selected = accounts.find((account) => account.id === id);
    const next = id === undefined ? firstAccount(accounts)?.id : (selected?.isArchived && successorOf(selected, accounts)?.id) || id;
    if (next !== id) this.#choose(next);
    else if (next !== this.selectedId.value) this.selectedId.next(next);
    this.#activate();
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
    return true;
  }

  #publish(accounts: readonly TradingAccount[]): void {
    const inUse = [this.selectedId.value, this.active.value?.id];
    const isRestrictedNow = (account: TradingAccount): boolean => {
      const status = accountStatus(account);
      const before = this.find(account.id);
      return before !== undefined && inUse.includes(account.id) && status !== 'enabled' && status !== accountStatus(before);
    };
    const restricted = accounts.filter(isRestrictedNow);
    this.accounts.next(accounts);
    this.#activate();
    this.#total();
    for (const account of restricted) this.restrictions.next(account);
  }

  #activate(): void {
    const account = this.find(this.#viewedId ?? this.selectedId.value);
    if (account !== this.active.value) this.active.next(account);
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
    const totals = this.#isWhole ? accountTotals(this.accounts.value, (id) => this.#figures.get(id)?.value) : undefined;
    if (!isEqual(totals, this.totals.value)) this.totals.next(totals);
  }

  #choose(id: string | undefined): void {
    this.selectedId.next(id);
    void this.#keep(id);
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
