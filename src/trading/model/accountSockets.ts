import { BehaviorSubject, type Observable, Subject, Subscription } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { AccountSettingsService } from '../../accounts/model/accountSettingsService';
import type { AccountsService } from '../../accounts/model/accountsService';
import { HubUnavailableFailure } from '../../backend/hub/hubFailures';
import { type CallOptions, HubLink } from '../../backend/hub/hubLink';
import type { ConnectHub, HubSocket } from '../../backend/hub/hubSocket';
import type { Decimal } from '../../core/decimal';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { type JsonObject, jsonEncode, type PartialList } from '../../core/wire/json';
import { accountListeners } from './accountListeners';
import { readTrades } from './hubRecords';
import { checkLogin, checkReply, isLoggedOut } from './hubReplies';
import { orderCalls } from './orderCalls';
import { OrderSender } from './orderSender';
import type { QuoteBook } from './quotes/quoteBook';
import { type SubscriptionLink, Subscriptions } from './subscriptions';
import type { HubConnection, HubEvent, NewOrder, OrderChange, TradeRecord, TradingHub } from './tradingHub';

interface AccountSocketsSources {
  readonly accounts: Pick<AccountsService, 'accounts' | 'active'>;
  readonly settings: Pick<AccountSettingsService, 'read'>;
  readonly connector: (account: TradingAccount) => ConnectHub;
  readonly quotes: Pick<QuoteBook, 'read' | 'write'>;
  readonly wakeUps: Observable<unknown>;
  /** Whether the app is visible. */
  readonly isVisible$: Observable<boolean>;
  readonly isOnline: () => boolean;
  /** Milliseconds between two messages, unless the account has its own setting. */
  readonly defaultQuotePeriod: number;
  readonly log: Logger;
}

interface AccountLink extends SubscriptionLink {
  readonly account: TradingAccount;
  readonly hub: HubLink;
  readonly states: Subscription;
  quotePeriod: number;
  /** Milliseconds between two full lists of orders, while the app is visible. */
  ordersPeriod: number;
  /** Whether the server sends messages on its own, which it does only while the app is visible. Undefined until it was told. */
  isSending: boolean | undefined;
}

/** Browsers allow 255 sockets for all tabs together. The cards of further accounts show the figures of the list. */
const maxLinks = 100;
const balancePeriod = 1_000;
const pacePause = 5_000;

/** The hub's methods take a single JSON string. */
const textOf = (argument: object): string => jsonEncode({ ...argument, correlationId: randomId() });

/** Keeps a connection for every trading account. Quotes come from the active one, amounts from all. */
export class AccountSockets implements TradingHub {
  readonly connection = new BehaviorSubject<HubConnection>({ accountId: undefined, state: 'connecting' });
  readonly #events = new Subject<HubEvent>();
  readonly events: Observable<HubEvent> = this.#events;
  readonly withheld: TradingHub['withheld'];
  readonly live: TradingHub['live'];

  readonly #links = new Map<string, AccountLink>();
  readonly #sources: AccountSocketsSources;
  readonly #subscriptions: Subscriptions;
  readonly #orders: OrderSender;
  readonly #following = new Subscription();
  #activeId: string | undefined;
  #isVisible = true;

  constructor(sources: AccountSocketsSources) {
    this.#sources = sources;
    this.#subscriptions = new Subscriptions(sources.log);
    this.withheld = this.#subscriptions.withheld;
    this.live = this.#subscriptions.live;
    this.#orders = new OrderSender({
      ...sources,
      check: (accountId) => void this.#links.get(accountId)?.hub.check(),
      whenLive: (symbol) => this.#subscriptions.whenLive(symbol),
      call: (...call) => this.#call(...call),
    });
    this.#following.add(sources.isVisible$.subscribe((isVisible) => this.#changeVisibility(isVisible)));
    this.#following.add(sources.wakeUps.subscribe(() => this.#checkSilent()));
    this.#following.add(sources.accounts.active.subscribe((account) => this.#activate(account?.id)));
    // Without an active account, one is selected right after the list has arrived. It is connected first.
    this.#following.add(
      sources.accounts.accounts.subscribe(() => (this.#activeId === undefined ? queueMicrotask(this.#connect) : this.#connect())),
    );
  }

  hurry(accountId: string): void {
    this.#links.get(accountId)?.hub.hurry();
  }

  async openedOrders(accountId: string): Promise<PartialList<TradeRecord>> {
    const { orders } = await this.#call(accountId, 'GetOpenedOrders', {});
    return readTrades(orders);
  }

  async ordersHistory(accountId: string, from: Date, to: Date): Promise<PartialList<TradeRecord>> {
    const { orders } = await this.#call(accountId, 'GetOrdersHistory', { UtcFrom: from.toISOString(), UtcTo: to.toISOString() });
    return readTrades(orders ?? []);
  }

  async changeOrdersPeriod(accountId: string, frequency: number): Promise<void> {
    const link = this.#links.get(accountId);
    if (link) link.ordersPeriod = frequency;
    // A new connection starts without lists, and `#pace` configures it.
    if (link?.isConnected && (this.#isVisible || frequency === 0)) await this.#call(accountId, 'ChangeUpdateOrdersPeriod', { frequency });
  }

  placeOrder(accountId: string, order: NewOrder): Promise<number> {
    return this.#orders.place(accountId, order);
  }

  async modifyOrder(accountId: string, change: OrderChange): Promise<void> {
    await this.#orders.send(accountId, orderCalls.modify(change));
  }

  async deleteOrder(accountId: string, orderId: number): Promise<void> {
    await this.#orders.send(accountId, orderCalls.delete(orderId));
  }

  async closeOrder(accountId: string, orderId: number, volume: Decimal): Promise<void> {
    await this.#orders.send(accountId, orderCalls.close(orderId, volume));
  }

  subscribeQuotes(reason: string, symbols: readonly string[]): () => void {
    return symbols.length > 0 ? this.#subscriptions.holdQuotes(reason, symbols) : () => undefined;
  }

  subscribeCandles(symbol: string, period: number): () => void {
    return period >= 1 ? this.#subscriptions.holdCandles(symbol, period) : () => undefined;
  }

  dispose(): void {
    this.#following.unsubscribe();
    this.#subscriptions.dispose();
    for (const link of this.#links.values()) this.#close(link);
    this.connection.complete();
    this.#events.complete();
  }

  /** While the app is hidden, the server only sends money bookings and order changes. */
  #changeVisibility(isVisible: boolean): void {
    this.#isVisible = isVisible;
    this.#checkSilent();
    this.#subscriptions.setVisible(isVisible);
    for (const link of this.#links.values()) this.#pace(link);
  }

  /** Connections may have died while the app was hidden or offline: until then, old prices would pass for live ones. */
  #checkSilent(): void {
    if (this.#isVisible) for (const { hub } of this.#links.values()) void hub.check();
  }

  #pace(link: AccountLink): void {
    if (!link.isConnected || link.isSending === this.#isVisible) return;
    link.isSending = this.#isVisible;
    const change = (method: string, frequency: number) => link.send(method, { frequency: this.#isVisible ? frequency : 0 });
    Promise.all([
      change('ChangeUpdateBalancePeriod', balancePeriod),
      link.ordersPeriod > 0 && change('ChangeUpdateOrdersPeriod', link.ordersPeriod),
    ]).catch((error: unknown) => {
      this.#sources.log.exception('An account sends too much or too little', error, 'AccountSockets');
      link.isSending = undefined;
      setTimeout(() => this.#pace(link), pacePause);
    });
  }

  #activate(id: string | undefined): void {
    const isOther = id !== this.#activeId;
    this.#activeId = id;
    this.#connect();
    const link = id === undefined ? undefined : this.#links.get(id);
    if (link && isOther) this.#askPeriod(link);
  }

  /** Subscriptions from before the answer are restored at the account's own interval. */
  #askPeriod(link: AccountLink): void {
    const { settings, defaultQuotePeriod } = this.#sources;
    settings.read(link.account).then(
      ({ quotePeriod = defaultQuotePeriod }) => {
        if (quotePeriod === link.quotePeriod) return;
        link.quotePeriod = quotePeriod;
        if (link.account.id === this.#activeId && link.isConnected) this.#subscriptions.restore();
      },
      () => undefined,
    );
  }

  /** Connects the active account first. Archived ones have no live figures, so they only need it for their history. */
  #connect = (): void => {
    if (this.#following.closed) return;
    const activeId = this.#activeId;
    const accounts = this.#sources.accounts.accounts.value;
    const others = accounts.filter(({ id, isArchived }) => id !== activeId && !isArchived);
    const wanted = [...accounts.filter(({ id }) => id === activeId), ...others].slice(0, maxLinks);
    for (const link of [...this.#links.values()]) {
      if (!wanted.some(({ id, serverId }) => id === link.account.id && serverId === link.account.serverId)) this.#close(link);
    }
    for (const account of wanted) {
      if (!this.#links.has(account.id)) this.#links.set(account.id, this.#open(account));
    }
    const link = activeId === undefined ? undefined : this.#links.get(activeId);
    this.#subscriptions.moveTo(link);
    if (link) this.#updateConnection(link);
    else this.connection.next({ accountId: activeId, state: 'connecting' });
  };

  #open(account: TradingAccount): AccountLink {
    const { connector, defaultQuotePeriod, wakeUps, quotes, log } = this.#sources;
    const hub = new HubLink({
      connect: connector(account),
      events: accountListeners({
        accountId: account.id,
        quotes,
        log,
        isActive: () => account.id === this.#activeId,
        onQuotes: (symbols) => this.#subscriptions.noteQuotes(symbols),
        emit: (event) => this.#events.next(event),
      }),
      login: (call) => {
        link.isSending = undefined;
        return this.#login(account, call);
      },
      ping: (call) => call('ChangeUpdateBalancePeriod', textOf({ frequency: balancePeriod })),
      isLoggedOut,
      wakeUps,
      log,
      tag: `SocketHandler [${account.isDemo ? 'demo' : 'live'}]`,
    });
    const states = new Subscription();
    const link: AccountLink = {
      account,
      hub,
      states,
      get isConnected() {
        return hub.isConnected;
      },
      send: async (method, argument) => checkReply(method, await hub.call(method, textOf(argument))),
      quotePeriod: defaultQuotePeriod,
      ordersPeriod: 0,
      isSending: undefined,
    };
    states.add(
      hub.state.subscribe(() => {
        this.#updateConnection(link);
        this.#pace(link);
      }),
    );
    return link;
  }

  #close({ account, hub, states }: AccountLink): void {
    states.unsubscribe();
    hub.dispose();
    this.#links.delete(account.id);
  }

  async #login(account: TradingAccount, call: HubSocket['invoke']): Promise<void> {
    const login = /^\d{1,15}$/.test(account.number) ? Number(account.number) : -1;
    checkLogin(await call('Login', textOf({ UserId: account.id, UserMt4Login: login })));
  }

  #updateConnection({ account, hub }: AccountLink): void {
    if (account.id !== this.#activeId) return;
    const { name, failure } = hub.state.value;
    const { accountId, state } = this.connection.value;
    if (accountId === account.id && state === name) return;
    this.#subscriptions.restore();
    this.connection.next({ accountId: account.id, state: name, ...(name === 'failed' && failure && { message: failure.l10n }) });
  }

  async #call(accountId: string, method: string, argument: object, options?: CallOptions): Promise<JsonObject> {
    const link = this.#links.get(accountId);
    if (!link) throw new HubUnavailableFailure();
    return checkReply(method, await link.hub.call(method, textOf(argument), options));
  }
}
