import { BehaviorSubject } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { AccountFigures, TradingAccount } from '../../accounts/model/account';
import { decimal } from '../../core/decimal';
import { SubmitCancelled } from '../../core/failures';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { silentLog as silent } from '../../testing/silentLog';
import { testOrders } from '../../testing/testOrders';
import { terms as eurusd } from '../../testing/testTerms';
import { termsOf } from '../model/orderRules';
import type { Quote } from '../model/quotes/quoteBook';
import type { MarketState } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { OrderAnswerLostFailure, OrderUnconfirmedFailure, StatusFailure } from '../model/tradingFailures';
import type { TradeRecord } from '../model/tradingHub';
import { checkOrder } from './checkOrder';
import { canTrade, NewOrderHolder, orderMargin } from './newOrderHolder';

const symbol = {
  name: 'EURUSD',
  digits: 5,
  tickSize: decimal('0.00001'),
  minimumStopDistance: decimal(24),
  contractSize: decimal(100000),
  lotMin: decimal('0.01'),
  lotMax: decimal(50),
  lotStep: decimal('0.01'),
  maximumLeverage: decimal(500),
  conversion: eurusd.conversion,
} as TradingSymbol;
const account = { id: 'A', currency: 'USD', enabled: true, readOnly: false, leverage: 200, freeMargin: decimal(2500) } as TradingAccount;

let hub: FakeTradingHub;
let quote: Quote;
let onQuote: () => void;
const reports = { onSend: vi.fn(), onPlaced: vi.fn() };
const failed = vi.fn();
const settled = () => new Promise((resolve) => setImmediate(resolve));

function price(bid: string, ask: string): void {
  quote = { symbol: 'EURUSD', bid, ask, time: Date.parse('2026-03-02T12:00:00Z'), bidMove: 0, askMove: 0 };
  onQuote();
}

async function open(side: 'buy' | 'sell' = 'buy') {
  const terms = termsOf(symbol);
  if (!terms) throw new Error('no terms');
  const quotes = {
    read: () => quote,
    subscribe: (_: string, onChange: () => void) => {
      onQuote = onChange;
      return () => undefined;
    },
  };
  const { actions, showOutcome } = testOrders(hub, quotes);
  const setup = new NewOrderHolder({
    ...{ account, symbol, terms, side, hub, quotes, actions, reports, log: silent },
    accounts: {
      active: new BehaviorSubject<TradingAccount | undefined>(account),
      figures: () => new BehaviorSubject<AccountFigures | undefined>(undefined),
    },
    marketStatus: { of: () => new BehaviorSubject<MarketState | undefined>({ isOpen: true, nextChange: undefined }) },
  });
  await settled();
  const form = () => {
    const { data } = setup.state;
    if (!data) throw new Error('no data');
    const derived = checkOrder(data);
    return { ...data, ...derived, canTrade: canTrade(data), margin: orderMargin(data, derived) };
  };
  return {
    setup,
    form,
    push: () => setup.send({ type: 'TradeButtonPushed', order: form().order }).catch(failed),
    actions,
    told: () => showOutcome.mock.calls.map(([{ outcome }]) => (typeof outcome === 'string' ? outcome : outcome.order?.id)),
  };
}

beforeEach(() => {
  vi.resetAllMocks();
  hub = new FakeTradingHub();
  onQuote = () => undefined;
  price('1.08410', '1.08422');
});

const list = (orders: readonly TradeRecord[]) => {
  hub.open.A = orders;
  hub.events.next({ accountId: 'A', type: 'orders', orders });
};
const justNow = new Date('2026-03-02T12:00:02Z');
const closed = (id: number, time: string) =>
  trade({ id, volume: '0.01', state: 'closedNormal', openTime: new Date(time), closeTime: new Date(time) });
const placed = () => hub.calls.filter((call) => call.startsWith('place'));

describe('placing an order', () => {
  it('sends one order for a double tap, and reports the trade once the account lists it', async () => {
    const { push, told } = await open();
    hub.answer = async () => 7;
    void push();
    void push();
    await settled();
    list([trade({ id: 7, volume: '0.01' })]);
    await settled();
    expect([placed(), told()]).toEqual([['place A buy 0.01 EURUSD'], [7]]);
  });

  it('reports the trade also after another account was selected', async () => {
    const { push, told } = await open();
    hub.answer = async (call) => {
      if (!call.startsWith('place')) return undefined;
      hub.connection.next({ accountId: 'B', state: 'connected' });
      return 7;
    };
    hub.open.A = [trade({ id: 7, volume: '0.01' })];
    await push();
    expect(told()).toEqual([7]);
  });

  it('waits for the result of another order only on the same account', async () => {
    const { push, form, actions } = await open();
    const endless = new Promise<never>(() => undefined);
    hub.answer = () => endless;
    void actions.place('B', { type: 'buy', symbol: 'EURUSD', volume: decimal('0.01') });
    expect(form().canTrade).toBe(true);
    void push();
    expect([placed().length, form().canTrade]).toEqual([2, false]);
  });

  it('rejects orders at stale prices, and has a lost connection replaced at once', async () => {
    const { form } = await open();
    hub.live.next(new Set());
    expect(form().canTrade).toBe(false);
    expect(hub.calls.at(-1)).toBe('hurry A');
  });

  it('reports an accepted order that is not listed in time', async () => {
    const { push, setup, told } = await open();
    hub.answer = async () => 7;
    vi.useFakeTimers();
    const done = push();
    await vi.advanceTimersByTimeAsync(8_000);
    expect(setup.state.data?.placing?.isLate).toBe(true);
    await vi.advanceTimersByTimeAsync(7_000);
    await done;
    vi.useRealTimers();
    expect([told(), failed.mock.calls]).toEqual([[undefined], []]);
  });

  it.each([
    ['was carried out', [trade({ id: 7, volume: '0.01', openTime: justNow })], []],
    ['was carried out and is listed after twenty seconds', [trade({ id: 7, volume: '0.01', openTime: justNow })], []],
    ['was carried out and has ended already', [], [closed(7, '2026-03-02T12:00:03Z')]],
    ['never arrived', [], []],
    ['never arrived, although an equal trade from before was not loaded yet', [trade({ id: 2, volume: '0.01' })], []],
    ['never arrived, although an equal trade was closed before', [], [closed(2, '2026-03-02T09:30:00Z')]],
  ])('finds out after a lost response that the order %s, without resending it', async (outcome, opened, ended) => {
    const before = trade({ id: 3, volume: '0.01', openTime: new Date('2026-03-02T11:59:58Z') });
    hub.open.A = [before];
    const { push, form, told } = await open();
    // The account is polled every three seconds.
    let looks = outcome.includes('twenty') ? 7 : 0;
    hub.answer = async (call) => {
      if (call.startsWith('place')) throw new OrderAnswerLostFailure();
      if (call === 'open A' && looks-- <= 0) hub.open.A = [before, ...opened];
    };
    vi.useFakeTimers();
    hub.history = ended;
    const done = push();
    expect(form().canTrade).toBe(false);
    await vi.advanceTimersByTimeAsync(20);
    list(hub.open.A);
    await vi.advanceTimersByTimeAsync(15_000);
    await done;
    vi.useRealTimers();
    expect(placed()).toHaveLength(1);
    expect(told()[0]).toBe('sought');
    if (outcome.startsWith('never arrived')) expect(failed).toHaveBeenCalledExactlyOnceWith(expect.any(OrderUnconfirmedFailure));
    else if (opened.length > 0) expect(told()).toEqual(['sought', 7]);
    else expect(failed).not.toHaveBeenCalled();
    expect(form().canTrade).toBe(true);
  });

  it('shows insufficient funds in the sheet, and other rejections in the form', async () => {
    const { push, form } = await open();
    const refuse = (status: string) => {
      hub.answer = async () => {
        throw new StatusFailure(status, { l10NKey: 'why', defaultValue: '' });
      };
    };
    refuse('errorNoMoney');
    await push();
    expect(form().isShortOfMoney).toBe(true);
    expect(failed).toHaveBeenCalledExactlyOnceWith(expect.any(SubmitCancelled));
    failed.mockClear();
    refuse('errorBadVolume');
    await push();
    expect(form().isShortOfMoney).toBe(false);
    expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 'errorBadVolume' }));
  });

  it('sends nothing while a field is invalid', async () => {
    const { push, setup, form } = await open();
    await setup.add({ type: 'StopLossChanged', text: ',' });
    await push();
    expect([placed(), Object.keys(form().errors)]).toEqual([[], ['stopLoss']]);
  });
});

describe('filling in the sheet', () => {
  it('shows the margin that the broker will use', async () => {
    const { form, setup } = await open();
    await setup.add({ type: 'QuantityChanged', text: '0.1' });
    expect([form().margin?.toFixed(2), form().freeMargin?.toString()]).toEqual(['54.21', '2500']);
  });

  it('starts a pending price with room for the market, and never moves it afterwards', async () => {
    const { form, setup } = await open('sell');
    price('1.09000', '1.09012');
    await setup.add({ type: 'PriceConditionActiveChanged', isActive: true });
    expect([form().pendingPriceText, form().orderType, form().errors]).toEqual(['1.09048', 'sellLimit', {}]);
    price('1.09020', '1.09032');
    expect(form().errors).toEqual({});
    price('1.09100', '1.09112');
    expect([form().pendingPriceText, form().orderType]).toEqual(['1.09048', 'sellStop']);
  });

  it('starts prices two spreads away where the broker allows less', async () => {
    const { form, setup } = await open();
    price('1.08000', '1.08100');
    await setup.add({ type: 'PriceConditionActiveChanged', isActive: true });
    expect(form().pendingPriceText).toBe('1.07900');
    await setup.add({ type: 'PriceConditionActiveChanged', isActive: false });
    await setup.add({ type: 'StopLossAdjust', isUp: true, count: 1 });
    expect(form().stopLoss.text).toBe('1.07800');
  });

  it('converts a stop loss between price and money', async () => {
    const { form, setup } = await open();
    const stopLoss = (mode: 'price' | 'usd') => setup.add({ type: 'StopLossModeChanged', mode });
    await setup.add({ type: 'QuantityChanged', text: '0.1' });
    await setup.add({ type: 'StopLossChanged', text: '1.08200' });
    await stopLoss('usd');
    expect(form().stopLoss.text).toBe('22.20');
    await setup.add({ type: 'StopLossAdjust', isUp: true, count: 1 });
    expect(form().order?.stopLoss?.toString()).toBe('1.0819');
    await stopLoss('price');
    expect(form().stopLoss.text).toBe('1.08190');
  });

  it('shows no profit or loss for a level on the wrong side', async () => {
    const { form, setup } = await open();
    await setup.add({ type: 'StopLossChanged', text: '1.1' });
    await setup.add({ type: 'TakeProfitChanged', text: '1.1' });
    expect([form().levels.stopLoss.profit, form().levels.takeProfit.profit?.toString()]).toEqual([undefined, '15.78']);
  });

  it('starts an empty stop loss at a valid level', async () => {
    const { form, setup } = await open();
    await setup.add({ type: 'StopLossAdjust', isUp: true, count: 1 });
    expect([form().stopLoss.text, form().errors]).toEqual(['1.08362', {}]);
  });
});
