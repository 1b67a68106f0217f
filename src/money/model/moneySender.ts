import { BehaviorSubject } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import { HttpsException } from '../../backend/http/failures';
import { isAnswerLost } from '../../backend/http/isAnswerLost';
import { delay } from '../../core/async/delay';
import { brokerClock } from '../../core/brokerClock';
import type { Logger } from '../../core/log/logger';
import { NotCarriedOutFailure } from '../../core/lostAnswer';
import type { TransactionRecord, TransactionType } from './transaction';
import type { TransactionsService } from './transactionsService';

interface MoneyOrder<Answer> {
  /** The account whose history will show the movement. */
  readonly account: TradingAccount;
  readonly type: TransactionType;
  readonly send: () => Promise<Answer>;
  /** Whether a movement of the history can be the one that is sent. */
  readonly isIt: (record: TransactionRecord) => boolean;
}

/** The broker's answer, or what its history shows where that was lost. */
type MoneyResult<Answer> =
  { readonly answer: Answer; readonly found?: undefined } | { readonly found: TransactionRecord; readonly answer?: undefined };

interface Parts {
  readonly transactions: Pick<TransactionsService, 'newest' | 'moved'>;
  readonly log: Logger;
  readonly wait?: (milliseconds: number) => Promise<void>;
}

const tag = 'MoneySender';
/** How long a request whose answer never came may still be on its way. */
const patience = 15_000;
const betweenLooks = 3_000;
/** A broker that takes longer has mostly answered into a line that is dead. */
const usualAnswer = 8_000;
const minute = 60_000;
/** Said by what stands before the broker, which may still be at work. */
const gatewayStatuses = [408, 502, 504];

/** Sends orders to move money: one at a time, and each once. When an answer is lost, the history tells what became of it. */
export class MoneySender {
  /** `unsure`: the answer is lost and the outcome is being found out. */
  readonly state = new BehaviorSubject<'free' | 'sending' | 'unsure'>('free');
  readonly #parts: Parts;
  readonly #wait: (milliseconds: number) => Promise<void>;
  readonly #before = new Map<string, Promise<ReadonlySet<string> | undefined>>();
  #isDisposed = false;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#wait = parts.wait ?? delay;
  }

  /** For a form that opens: it remembers what has moved so far, so that an equal movement of today is not taken for the new one. */
  prepare = (account: TradingAccount, type: TransactionType): void => {
    const ids = this.#parts.transactions.newest(account, type).then(
      (records) => new Set(records.map(({ id }) => id)),
      () => undefined,
    );
    this.#before.set(`${account.number} ${type}`, ids);
  };

  /** Undefined when another movement is under way: then nothing was sent. */
  async send<Answer>(order: MoneyOrder<Answer>): Promise<MoneyResult<Answer> | undefined> {
    if (this.state.value !== 'free') return undefined;
    this.state.next('sending');
    try {
      return await this.#once(order);
    } finally {
      this.state.next('free');
      this.#parts.transactions.moved(order.account.number);
    }
  }

  dispose(): void {
    this.#isDisposed = true;
    this.state.complete();
  }

  async #once<Answer>(order: MoneyOrder<Answer>): Promise<MoneyResult<Answer>> {
    const isNew = await this.#newcomers(order);
    const answer = order.send().then((given) => ({ answer: given }));
    try {
      return await Promise.race([answer, this.#spot(order, isNew, answer)]);
    } catch (error) {
      if (!isAnswerLost(error)) throw error;
      this.#parts.log.warning('The answer to a movement of money was lost', tag);
      this.state.next('unsure');
      // Where the broker itself answered, its history is complete.
      const isAnswered = error instanceof HttpsException && error.status !== undefined && !gatewayStatuses.includes(error.status);
      const found = await this.#find(order, isNew, isAnswered ? 0 : patience);
      if (found) return { found };
      throw isAnswered ? error : new NotCarriedOutFailure(error);
    }
  }

  async #newcomers({ account, type }: Pick<MoneyOrder<unknown>, 'account' | 'type'>): Promise<(record: TransactionRecord) => boolean> {
    const key = `${account.number} ${type}`;
    if (!this.#before.has(key)) this.prepare(account, type);
    const known = await this.#before.get(key);
    // What moves now is known before the next one.
    this.#before.delete(key);
    const earliest = brokerClock.now() - minute;
    return ({ id, date }) => (known ? !known.has(id) : date.getTime() >= earliest);
  }

  /** Looks whether the movement stands in the history already while its answer does not come: a dead line is noticed only much later. */
  async #spot<Answer>(
    order: MoneyOrder<Answer>,
    isNew: (record: TransactionRecord) => boolean,
    answer: Promise<MoneyResult<Answer>>,
  ): Promise<MoneyResult<Answer>> {
    let isAwaited = true;
    const stop = (): void => {
      isAwaited = false;
    };
    answer.then(stop, stop);
    for (await this.#wait(usualAnswer); isAwaited && !this.#isDisposed; await this.#wait(betweenLooks)) {
      const found = await this.#look(order, isNew).catch(() => undefined);
      // Where something is still to be paid, only the answer leads there.
      if (found && found.status !== 'unpaid') return { found };
    }
    return answer;
  }

  async #look(
    { account, type, isIt }: MoneyOrder<unknown>,
    isNew: (record: TransactionRecord) => boolean,
  ): Promise<TransactionRecord | undefined> {
    const records = await this.#parts.transactions.newest(account, type);
    return records.find((record) => isNew(record) && isIt(record));
  }

  async #find(
    order: MoneyOrder<unknown>,
    isNew: (record: TransactionRecord) => boolean,
    time: number,
  ): Promise<TransactionRecord | undefined> {
    for (let waited = 0; !this.#isDisposed; waited += betweenLooks) {
      try {
        const found = await this.#look(order, isNew);
        if (found || waited >= time) return found;
      } catch (error) {
        // Reading is safe to repeat: it goes on until the broker answers.
        this.#parts.log.exception('The outcome of a movement is still unknown', error, tag);
        waited -= betweenLooks;
      }
      await this.#wait(betweenLooks);
    }
    // Signed out: nobody is left to be told.
    return new Promise(() => undefined);
  }
}
