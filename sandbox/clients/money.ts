import Big from 'big.js';
import type { Clock } from '../clock';
import type { TradingAccount } from '../market/accounts';
import { exchange } from '../market/exchange';
import type { Market } from '../market/market';
import { currencyDigits, moneyText } from '../market/rates';
import type { Clients } from './clients';
import { holdsMoney, isEnd, movementStatus, movementType } from './movementStatus';
import type { Notifier } from './notifier';
import type { Schedule } from './schedule';
import type { Client, DepositOrder, Movement } from './state';
import type { Store } from './store';

type Parts = {
  readonly store: Store;
  readonly clock: Clock;
  readonly market: Market;
  readonly clients: Clients;
  readonly schedule: Schedule;
  readonly notifier: Notifier;
};

/** Source or destination of money: a trading account or the client's e-wallet. */
export type Purse = TradingAccount | 'wallet';

export interface Limits {
  readonly allowed: boolean;
  readonly reason: 'insufficient_funds' | 'account_not_verified' | 'restricted' | null;
  readonly min: Big;
  readonly max: Big;
  readonly currency: string;
}

/** Smallest payout, by number of the currency's decimals. */
const minPayout = { 0: new Big(1000), 2: new Big(10), 3: new Big(10) } as const;
const names = ['Deposit', 'Withdrawal', 'Transfer'];

/** Deposits, withdrawals and transfers. A call only creates the history record; `settle` updates the balances after the reply. */
export class Money {
  readonly #parts: Parts;
  readonly #unsettled = new Set<string>();

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  find(id: string): Movement | undefined {
    return this.#parts.store.state.movements.find((each) => each.id === id);
  }

  /** Withdrawal limits in the purse's own unit. */
  limits(client: Client, from: Purse, to?: TradingAccount): Limits {
    this.settle();
    const figures = from === 'wallet' ? undefined : this.#parts.market.figures(from);
    const max = figures ? (figures.free.lt(figures.balance) ? figures.free : figures.balance) : new Big(client.wallet ?? 0);
    const currency = currencyOf(from);
    const digits = currencyDigits(currency);
    const min = minPayout[digits];
    const refused = (reason: Limits['reason']): Limits => ({ allowed: false, reason, min, max, currency });
    if (client.statusNumber !== 2) return refused('account_not_verified');
    if ((from !== 'wallet' && !mayPayOut(from)) || (to && !isUsable(to))) return refused('restricted');
    if (max.lt(min)) return refused('insufficient_funds');
    return { allowed: true, reason: null, min, max: max.round(digits, Big.roundDown), currency };
  }

  deposit(client: Client, account: TradingAccount, order: DepositOrder): Movement {
    return this.#add(client, account, {
      type: movementType.deposit,
      subType: 3,
      title: order.title,
      amount: order.amount,
      currency: order.currency,
      accountAmount: moneyText(new Big(order.accountAmount).times(account.type === 'cent' ? 100 : 1), account.currency),
      from: '',
      fromText: order.title,
      to: account.number,
      toText: 'Trading account',
      status: movementStatus.unpaid,
      successUrl: order.successUrl,
      faultUrl: order.faultUrl,
    });
  }

  withdraw(client: Client, from: Purse, amount: Big, destination: string): Movement {
    const taken = moneyText(amount.neg(), currencyOf(from));
    const movement = this.#add(client, from, {
      type: movementType.withdrawal,
      subType: destination === 'Bank' ? 1 : 3,
      title: destination,
      amount: this.#convert(amount, from, 'wallet').toFixed(2),
      currency: 'USD',
      accountAmount: taken,
      ...(from === 'wallet' && { walletAmount: taken }),
      ...side('from', from),
      to: '',
      toText: destination,
      status: movementStatus.csReview,
    });
    for (const [i, status] of [movementStatus.csApproved, movementStatus.financeApproved, movementStatus.paid].entries()) {
      this.#parts.schedule.after(10 * (i + 1), { kind: 'movement', id: movement.id, status });
    }
    return movement;
  }

  /** Creates two records between accounts, one when the money comes from the e-wallet. The last one belongs to the receiver. */
  transfer(client: Client, from: Purse, to: TradingAccount, amount: Big): readonly [Movement, ...Movement[]] {
    const received = moneyText(this.#convert(amount, from, to), to.currency);
    const common = {
      type: movementType.transfer,
      subType: -1,
      title: 'Transfer',
      ...side('from', from),
      ...side('to', to),
      status: movementStatus.paid,
    };
    if (from === 'wallet') {
      return [
        this.#add(client, to, {
          ...common,
          amount: received,
          currency: to.currency,
          accountAmount: received,
          walletAmount: amount.neg().toFixed(2),
        }),
      ];
    }
    const [outId, inId] = [this.#nextId(), this.#nextId()];
    const out = this.#add(client, from, {
      ...common,
      id: outId,
      twin: inId,
      amount: moneyText(amount, from.currency),
      currency: from.currency,
      accountAmount: moneyText(amount.neg(), from.currency),
    });
    return [
      out,
      this.#add(client, to, { ...common, id: inId, twin: outId, amount: received, currency: to.currency, accountAmount: received }),
    ];
  }

  /** Sets the status; `settle` books the money. Cancels the steps scheduled for the movement. */
  order(movement: Movement, status: number): void {
    this.#parts.schedule.cancel(movement.id);
    this.advance(movement, status, this.#parts.clock.now());
    const twin = movement.twin === undefined ? undefined : this.find(movement.twin);
    if (twin && twin.status !== status) this.order(twin, status);
  }

  /** Applies the next scheduled status of a movement. */
  advance(movement: Movement, status: number, date: number): void {
    if (movement.status === status) return;
    movement.log.push({ date, from: movement.status, to: status });
    movement.status = status;
    this.#unsettled.add(movement.id);
  }

  /** Books the money that the changed statuses require and notifies the clients. */
  settle(): void {
    if (this.#unsettled.size === 0) return;
    const ids = [...this.#unsettled];
    this.#unsettled.clear();
    for (const id of ids) {
      const movement = this.find(id);
      if (!movement) continue;
      this.#book(movement);
      if (isEnd(movement.status) && (movement.twin === undefined || Number(movement.accountAmount) > 0)) this.#notify(movement);
    }
  }

  #book(movement: Movement): void {
    const wanted = holdsMoney(movement.type, movement.status);
    if (wanted === movement.booked) return;
    movement.booked = wanted;
    const sign = wanted ? 1 : -1;
    const client = this.#parts.clients.byId(movement.clientId);
    if (movement.walletAmount !== undefined && client) {
      client.wallet = new Big(client.wallet ?? 0).plus(new Big(movement.walletAmount).times(sign)).toFixed(2);
    }
    const account = this.#parts.market.ledger.account(movement.accountNumber);
    const comment = names[movement.type]?.toLowerCase() ?? '';
    if (account) this.#parts.market.ledger.book(account, new Big(movement.accountAmount).times(sign), comment);
  }

  #notify(movement: Movement): void {
    const account = this.#parts.market.ledger.account(movement.accountNumber);
    const source = names[movement.type];
    if (source === undefined) return;
    const amount = `${movement.accountAmount.replace('-', '')} ${account?.type === 'cent' ? '¢' : (account?.currency ?? 'USD')}`;
    const place = account ? `account ${account.number}` : 'the e-wallet';
    const arrived = movement.status === movementStatus.paid && !movement.accountAmount.startsWith('-');
    const end = { 2: 'was paid', 4: 'failed', 5: 'was rejected', 6: 'was cancelled' }[movement.status] ?? 'has changed';
    this.#parts.notifier.notify(movement.clientId, {
      source,
      content: arrived ? `${amount} has arrived on ${place}.` : `${source} of ${amount}, ${place}, ${end}.`,
      link: account && `/trading-accounts/${account.id}/history-activities`,
      account,
    });
  }

  #convert(amount: Big, from: Purse, to: Purse): Big {
    return exchange(this.#parts.market, amount.div(unitsOf(from)), currencyOf(from), currencyOf(to)).times(unitsOf(to));
  }

  #nextId(): string {
    return `tx-${this.#parts.store.next('movement')}`;
  }

  #add(
    client: Client,
    purse: Purse,
    given: Omit<Movement, 'id' | 'clientId' | 'accountNumber' | 'date' | 'booked' | 'log'> & { id?: string },
  ): Movement {
    const date = this.#parts.clock.now();
    const movement: Movement = {
      ...given,
      id: given.id ?? this.#nextId(),
      clientId: client.id,
      accountNumber: purse === 'wallet' ? '' : purse.number,
      date,
      booked: false,
      log: [{ date, from: movementStatus.undefined, to: given.status }],
    };
    this.#parts.store.state.movements.unshift(movement);
    this.#unsettled.add(movement.id);
    return movement;
  }
}

export function isUsable(account: TradingAccount): boolean {
  return account.live && account.enabled && !account.readOnly && !account.isArchived;
}

/** Accounts that reject every withdrawal, to test how the app handles it. */
const closedForWithdrawals = new Set(['1003']);

export function mayPayOut(account: TradingAccount): boolean {
  return isUsable(account) && !closedForWithdrawals.has(account.id);
}

const currencyOf = (purse: Purse): string => (purse === 'wallet' ? 'USD' : purse.currency);
/** Cent accounts hold cents: one dollar is 100 units. */
const unitsOf = (purse: Purse): number => (purse !== 'wallet' && purse.type === 'cent' ? 100 : 1);

function side<Key extends 'from' | 'to'>(key: Key, purse: Purse): Record<Key | `${Key}Text`, string> {
  const [number, text] = purse === 'wallet' ? ['', 'E-wallet'] : [purse.number, 'Trading account'];
  return { [key]: number, [`${key}Text`]: text } as Record<Key | `${Key}Text`, string>;
}
