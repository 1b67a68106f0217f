import type { Fault, Faults } from '../faults';
import type { Trade, TradingAccount } from '../market/accounts';
import { isPeriod } from '../market/candles';
import type { RecordChange } from '../market/events';
import type { Market } from '../market/market';
import type { OrderCall } from '../market/orders';
import { type StatusCall, statuses, statusMessage, statusNumber } from '../market/statuses';
import { readJson } from '../readJson';
import type { Channel, Invocation } from './channel';
import { faultFits } from './faultFits';
import { PriceStream } from './priceStream';
import { Repeated } from './repeated';
import { accountJson, groupJson, marginJson, tradeJson } from './wireRecords';

const orderDelay = 100;
const longestPeriod = 2 ** 31 - 1;

type Given = Readonly<Record<string, unknown>>;
type Reply = Readonly<Record<string, unknown>>;

const orderCalls: ReadonlySet<string> = new Set<OrderCall>(['PlaceOrder', 'ModifyOrder', 'DeleteOrder', 'CloseOrder']);
const isOrderCall = (target: string): target is OrderCall => orderCalls.has(target);

const refusals = {
  NotLoggedIn: ['socket_not_authorised', 'Service currently unavailable. Please try again later.'],
  TradingAccountReadonly: [
    'TradeApi_AccessFailed_TradingAccountReadonly',
    "Sorry, you can't create or edit orders, using current trading account",
  ],
  TradingAccountDisabled: ['TradeApi_AccessFailed_TradingAccountDisabled', 'Sorry, your trading account is currently disabled'],
  Refused: ['TradeApi_Exception', 'TradeApi unknown exception'],
} as const;

function refused(exception: keyof typeof refusals): Reply {
  const [localizationKey, localizationDefault] = refusals[exception];
  return { accessFailed: 2, exception, localizationKey, localizationDefault };
}

function answered(target: string, status: number, rest: Reply = {}): Reply {
  const call = target === 'Login' ? 'UserLogin' : target;
  return { ...(call in statuses ? statusMessage(call as StatusCall, status) : {}), status, ...rest };
}

/** A call whose reply has the common keys only. */
const quiet =
  (run: (given: Given) => void) =>
  (given: Given): Reply => {
    run(given);
    return {};
  };

class BadArgument extends Error {}

function text(given: Given, key: string): string {
  const value = given[key];
  if (typeof value !== 'string') throw new BadArgument(`${key} must be a text.`);
  return value;
}

function period(given: Given, key: string, min: number): number {
  const value = given[key];
  if (typeof value === 'number' && Number.isInteger(value) && value >= min && value <= longestPeriod) return value;
  throw new BadArgument(`${key} must be a whole number from ${min} on.`);
}

function names({ symbols }: Given): string[] {
  if (Array.isArray(symbols) && symbols.every((each) => typeof each === 'string')) return symbols;
  throw new BadArgument('symbols must be a list of texts.');
}

export interface TradeParts {
  readonly market: Market;
  readonly faults: Faults;
  clientName(clientId: string): string;
}

/** One connection of the trading hub; serves one account after its login. */
export class TradeSession {
  readonly #parts: TradeParts;
  readonly #channel: Channel;
  readonly #clientId: string;
  readonly #serverId: string;
  readonly #prices: PriceStream;
  readonly #marginTimer = new Repeated(() => this.#sendMargin(false));
  readonly #orderTimer = new Repeated(() => this.#sendOrders());
  #account: TradingAccount | undefined;
  /** The account that the client tried to log in to. */
  #wantedId: string | undefined;
  #sentMargin = '';

  constructor(parts: TradeParts, channel: Channel, clientId: string, serverId: string) {
    this.#parts = parts;
    this.#channel = channel;
    this.#clientId = clientId;
    this.#serverId = serverId;
    this.#prices = new PriceStream(parts.market, channel);
    parts.market.events.on('records', this.#onRecords).on('figures', this.#onFigures).on('account', this.#onAccount);
  }

  get accountId(): string | undefined {
    return this.#wantedId;
  }

  called({ id, target, values }: Invocation): void {
    const run = this.#calls.get(target);
    if (!run) {
      this.#channel.fail(id, `Unknown method ${target}.`);
      return;
    }
    const given = argumentOf(values);
    if (!given) {
      this.#channel.fail(id, 'The argument is not a JSON object.');
      return;
    }
    if (isOrderCall(target)) setTimeout(() => this.#answer(id, target, given, run), orderDelay);
    else this.#answer(id, target, given, run);
  }

  close(): void {
    this.#prices.close();
    this.#marginTimer.every(0);
    this.#orderTimer.every(0);
    this.#parts.market.events.off('records', this.#onRecords).off('figures', this.#onFigures).off('account', this.#onAccount);
  }

  readonly #calls = new Map<string, (given: Given) => Reply>([
    ['Login', (given) => this.#login(given)],
    ['ChangeUpdateBalancePeriod', quiet((given) => this.#changeMarginPeriod(period(given, 'frequency', 0)))],
    ['ChangeUpdateOrdersPeriod', quiet((given) => this.#changeOrdersPeriod(period(given, 'frequency', 0)))],
    ['TrySubscribeQuotes', quiet((given) => this.#prices.addQuotes(names(given), period(given, 'frequency', 1)))],
    ['TryUnsubscribeQuotes', quiet((given) => this.#prices.removeQuotes(names(given)))],
    ['TrySubscribeRates', quiet((given) => this.#subscribeCandles(text(given, 'symbol'), period(given, 'period', 1)))],
    ['TryUnsubscribeRates', quiet((given) => this.#prices.removeCandles(text(given, 'symbol'), period(given, 'period', 1)))],
    ['GetOpenedOrders', () => answered('GetOpenedOrders', 1, { orders: this.#openOrders() })],
    ['GetOrdersHistory', (given) => this.#history(given)],
    ...[...orderCalls].filter(isOrderCall).map((call) => [call, (given: Given) => this.#order(call, given)] as const),
  ]);

  #answer(id: string | undefined, target: string, given: Given, run: (given: Given) => Reply): void {
    const { faults } = this.#parts;
    const common = {
      accessFailed: 0,
      exception: null,
      correlationId: given.correlationId ?? null,
      localizationKey: '',
      localizationDefault: '',
    };
    let send: () => void;
    try {
      const reply = { ...common, ...(this.#spoilt(target, given) ?? run(given)) };
      send = () => this.#channel.reply(id, reply);
    } catch (error) {
      if (!(error instanceof BadArgument)) console.error(error);
      send = () => this.#channel.fail(id, error instanceof BadArgument ? error.message : 'The call failed.');
    }
    if (faults.take('hub-error', this.#fits({ target })))
      send = () => this.#channel.fail(id, `An unexpected error occurred invoking '${target}' on the server.`);
    if (faults.take('hub-lost-reply', this.#fits({ target }))) {
      this.#channel.cut();
      return;
    }
    const delay = faults.take('hub-delay', this.#fits({ target }));
    if (delay) setTimeout(send, Number(delay.ms));
    else send();
  }

  /** Returns an error reply for a requested fault or a missing login. */
  #spoilt(target: string, given: Given): Reply | undefined {
    const { faults } = this.#parts;
    if (target === 'Login') {
      const accountId = String(given.UserId);
      const fault = faults.take('hub-login', faultFits({ accountId, clientId: this.#clientId }));
      if (!fault) return undefined;
      this.#wantedId = accountId;
      return answered(target, Number(fault.status));
    }
    if (!this.#account) return refused('NotLoggedIn');
    if (faults.take('hub-refuse', this.#fits({ target }))) return refused('Refused');
    const fault = faults.take('hub-status', this.#fits({ target }));
    return fault && answered(target, Number(fault.status), isOrderCall(target) ? { orderId: 0 } : {});
  }

  #fits(asked: Readonly<Record<string, string>>): (fault: Fault) => boolean {
    return faultFits({ ...asked, accountId: this.#wantedId, clientId: this.#clientId });
  }

  #login({ UserId, UserMt4Login }: Given): Reply {
    if (this.#account) return answered('Login', 1);
    if (typeof UserId !== 'string' || typeof UserMt4Login !== 'number')
      return answered('Login', statusNumber('UserLogin', 'ErrorInvalidData'));
    const account = this.#parts.market.ledger
      .accountsOf(this.#clientId)
      .find(({ id, serverId }) => id === UserId && serverId === this.#serverId);
    if (account?.number !== String(UserMt4Login))
      return answered('Login', statusNumber('UserLogin', 'ErrorUserMt4AccountValidationFailedNotFound'));
    this.#wantedId = account.id;
    if (!account.enabled) return answered('Login', statusNumber('UserLogin', 'ErrorUserDisabled'));
    this.#account = account;
    this.#sendAccount(account);
    this.#channel.emit('SendGroupUpdate', [groupJson(account)]);
    this.#sendMargin();
    return answered('Login', 1);
  }

  #changeMarginPeriod(frequency: number): void {
    this.#marginTimer.every(frequency);
    if (frequency > 0) this.#sendMargin(false);
  }

  #changeOrdersPeriod(frequency: number): void {
    this.#orderTimer.every(frequency);
    if (frequency > 0) this.#sendOrders();
  }

  #subscribeCandles(symbol: string, minutes: number): void {
    if (isPeriod(minutes)) this.#prices.addCandles(symbol, minutes);
  }

  #history({ UtcFrom, UtcTo }: Given): Reply {
    const [from, to] = [Date.parse(String(UtcFrom)), Date.parse(String(UtcTo))];
    if (Number.isNaN(from) || Number.isNaN(to)) return answered('GetOrdersHistory', statusNumber('GetOrdersHistory', 'ErrorInvalidData'));
    const ended = this.#account?.ended.filter(({ closedAt = 0 }) => closedAt >= from && closedAt <= to) ?? [];
    return answered('GetOrdersHistory', 1, { orders: ended.map((trade) => tradeJson(trade, this.#parts.market)) });
  }

  #order(call: OrderCall, given: Given): Reply {
    const account = this.#account;
    if (!account) return refused('NotLoggedIn');
    if (!account.enabled) return refused('TradingAccountDisabled');
    if (account.readOnly || account.isArchived) return refused('TradingAccountReadonly');
    const outcome = this.#parts.market.orders.calls[call](account, given);
    return typeof outcome === 'number'
      ? answered(call, 1, { orderId: outcome })
      : answered(call, statusNumber(call, outcome), { orderId: 0 });
  }

  #openOrders(): object[] {
    const { market, faults } = this.#parts;
    if (faults.take('orders-missing', this.#fits({}))) return [];
    return this.#account?.open.filter(({ shownAt }) => shownAt === undefined).map((trade) => tradeJson(trade, market)) ?? [];
  }

  #sendOrders(): void {
    this.#channel.emit('SendOrders', this.#openOrders());
  }

  #sendAccount(account: TradingAccount): void {
    this.#channel.emit('SendAccountUpdate', [accountJson(account, this.#parts.clientName(account.clientId))]);
  }

  /** `always`: false = send only when something changed. */
  #sendMargin(always = true): void {
    if (!this.#account) return;
    const { market } = this.#parts;
    const margin = marginJson(this.#account, market.figures(this.#account));
    const present = JSON.stringify(margin);
    if (!always && present === this.#sentMargin) return;
    this.#sentMargin = present;
    this.#channel.emit('SendMarginUpdate', [{ ...margin, updated: Math.floor(market.time / 1000) }]);
  }

  readonly #onRecords = (account: TradingAccount, change: RecordChange, trades: readonly Trade[]): void => {
    if (account !== this.#account) return;
    this.#channel.emit(
      change,
      trades.map((trade) => tradeJson(trade, this.#parts.market)),
    );
    this.#sendMargin();
  };

  readonly #onFigures = (account: TradingAccount): void => {
    if (account === this.#account) this.#sendMargin();
  };

  /** A re-enabled account needs a new connection. */
  readonly #onAccount = (account: TradingAccount): void => {
    if (account === this.#account) this.#sendAccount(account);
    else if (account.id === this.#wantedId && account.enabled) this.#channel.cut();
  };
}

/** The call's single argument: a JSON string or an object. */
function argumentOf([value]: readonly unknown[]): Given | undefined {
  try {
    const read = typeof value === 'string' ? readJson(value) : value;
    return typeof read === 'object' && read !== null && !Array.isArray(read) ? { ...read } : undefined;
  } catch {
    return undefined;
  }
}
