import { BehaviorSubject, Subject } from 'rxjs';
import { decimal } from '../core/decimal';
import type { HubConnection, HubEvent, NewOrder, OrderChange, TradeRecord, Withheld } from '../trading/model/tradingHub';

type Given = Partial<Omit<TradeRecord, 'volume' | 'price' | 'profit' | 'stopLoss' | 'takeProfit'>> & {
  readonly volume?: string;
  readonly price?: string;
  readonly profit?: string;
  readonly stopLoss?: string;
  readonly takeProfit?: string;
};

/** A buy trade of 0.1 EURUSD with the given changes. */
export const trade = ({ volume = '0.1', price = '1.08422', profit = '0', stopLoss, takeProfit, ...given }: Given = {}): TradeRecord => ({
  id: 1,
  openTime: new Date('2026-03-02T09:30:00Z'),
  closeTime: undefined,
  symbol: 'EURUSD',
  type: 'buy',
  state: 'openNormal',
  digits: 5,
  closePrice: undefined,
  comment: '',
  ...given,
  volume: decimal(volume),
  price: decimal(price),
  profit: decimal(profit),
  stopLoss: stopLoss === undefined ? undefined : decimal(stopLoss),
  takeProfit: takeProfit === undefined ? undefined : decimal(takeProfit),
});

/** A trading server for tests, with configurable data and responses. */
export class FakeTradingHub {
  readonly connection = new BehaviorSubject<HubConnection>({ accountId: 'A', state: 'connected' });
  readonly withheld = new BehaviorSubject<Withheld>({ quotes: new Set(), candles: new Set() });
  readonly live = new BehaviorSubject<ReadonlySet<string>>(new Set(['EURUSD']));
  readonly events = new Subject<HubEvent>();
  readonly calls: string[] = [];
  open: Record<string, readonly TradeRecord[]> = {};
  history: readonly TradeRecord[] = [];
  answer: (call: string) => Promise<unknown> = async () => undefined;

  hurry = (accountId: string): void => {
    this.calls.push(`hurry ${accountId}`);
  };
  openedOrders = async (accountId: string): Promise<readonly TradeRecord[]> => {
    await this.#call(`open ${accountId}`);
    return this.open[accountId] ?? [];
  };
  ordersHistory = async (accountId: string): Promise<readonly TradeRecord[]> => {
    await this.#call(`history ${accountId}`);
    return this.history;
  };
  changeOrdersPeriod = async (accountId: string, frequency: number): Promise<void> => {
    await this.#call(`period ${accountId} ${frequency}`);
  };
  placeOrder = async (accountId: string, { type, symbol, volume }: NewOrder): Promise<number> =>
    Number(await this.#call(`place ${accountId} ${type} ${volume} ${symbol}`));
  closeOrder = async (accountId: string, orderId: number, volume: { toString(): string }): Promise<void> => {
    await this.#call(`close ${accountId} ${orderId} ${volume}`);
  };
  deleteOrder = async (accountId: string, orderId: number): Promise<void> => {
    await this.#call(`delete ${accountId} ${orderId}`);
  };
  modifyOrder = async (accountId: string, { orderId }: OrderChange): Promise<void> => {
    await this.#call(`modify ${accountId} ${orderId}`);
  };
  subscribeQuotes = (reason: string, symbols: readonly string[]): (() => void) => {
    this.calls.push(`quotes ${reason} ${symbols.join(' ')}`);
    return () => undefined;
  };

  #call(call: string): Promise<unknown> {
    this.calls.push(call);
    return this.answer(call);
  }
}
