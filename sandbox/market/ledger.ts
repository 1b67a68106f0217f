import type { EventEmitter } from 'node:events';
import { Big, type BigSource } from 'big.js';
import type { Clock } from '../clock';
import type { AccountType, TradingAccount } from './accounts';
import type { MarketEvents } from './events';
import { accountBase, moneyRecord, type SeedMovement } from './seed';

const firstSeedId = 900_001;
const firstNewId = 900_101;

interface NewAccount {
  readonly clientId: string;
  readonly live: boolean;
  readonly type: AccountType;
  readonly leverage: number;
  readonly balance: BigSource;
}

type AccountChange = Partial<Pick<TradingAccount, 'enabled' | 'readOnly' | 'isArchived' | 'balance' | 'leverage'>>;

export interface SavedLedger {
  readonly accounts: readonly TradingAccount[];
  readonly movements: readonly SeedMovement[];
  readonly nextId: number;
}

/** The trading accounts and their money. */
export class Ledger {
  readonly #events: EventEmitter<MarketEvents>;
  readonly #clock: Clock;
  #accounts: TradingAccount[] = [];
  #movements: readonly SeedMovement[] = [];
  #nextId = firstSeedId;

  constructor(events: EventEmitter<MarketEvents>, clock: Clock) {
    this.#events = events;
    this.#clock = clock;
  }

  get accounts(): readonly TradingAccount[] {
    return this.#accounts;
  }

  /** Movements before the start, newest first for each account. */
  get seedMovements(): readonly SeedMovement[] {
    return this.#movements;
  }

  accountsOf(clientId: string): TradingAccount[] {
    return this.#accounts.filter((account) => account.clientId === clientId);
  }

  account(idOrNumber: string): TradingAccount | undefined {
    return this.#accounts.find(({ id, number }) => id === idOrNumber || number === idOrNumber);
  }

  open({ clientId, live, type, leverage, balance }: NewAccount): TradingAccount {
    const count = this.#accounts.filter((account) => account.live === live && Number(account.id) > (live ? 1100 : 2100)).length;
    const id = String((live ? 1101 : 2101) + count);
    const number = String((live ? 500_101 : 700_101) + count);
    const account = accountBase({ id, number, clientId, live, type, leverage, currency: 'USD' });
    this.#accounts.push(account);
    const amount = new Big(balance);
    if (!amount.eq(0)) this.book(account, amount, 'deposit');
    return account;
  }

  /** Credits an amount, or debits a negative one. */
  book(account: TradingAccount, amount: Big, comment: string): void {
    const record = moneyRecord(this.takeId(), amount, comment, this.#clock.now());
    account.balance = account.balance.plus(amount);
    account.ended = [...account.ended, record];
    this.#events.emit('records', account, 'BalanceUpdated', [record]);
  }

  update(account: TradingAccount, { balance, ...rest }: AccountChange): void {
    Object.assign(account, rest);
    if (balance && !balance.eq(account.balance)) this.book(account, balance.minus(account.balance), 'correction');
    if (rest.leverage !== undefined) this.#events.emit('figures', account);
    this.#events.emit('account', account);
  }

  /** Trades, orders and money records share one sequence of ids. */
  takeId(): number {
    return this.#nextId++;
  }

  /** Replaces all data with the result of `create`; its records get the first ids. */
  seed(create: () => { readonly accounts: TradingAccount[]; readonly movements: readonly SeedMovement[] }): void {
    this.#nextId = firstSeedId;
    const { accounts, movements } = create();
    this.#accounts = accounts;
    this.#movements = movements;
    this.#nextId = firstNewId;
  }

  save(): SavedLedger {
    return { accounts: this.#accounts, movements: this.#movements, nextId: this.#nextId };
  }

  load({ accounts, movements, nextId }: SavedLedger): void {
    this.#accounts = [...accounts];
    this.#movements = movements;
    this.#nextId = nextId;
  }
}
