import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { decimal } from '../../core/decimal';
import { trade } from '../../testing/fakeTradingHub';
import { LiveProfits } from './liveProfits';
import { QuoteBook } from './quotes/quoteBook';

const conversion = { steps: [{ pair: 'USDJPY', isInverse: true }], digits: 2 };
const quote = { symbol: 'USDJPY', bid: '162.738', ask: '162.750', time: 1, bidMove: 0, askMove: 0 } as const;
const sold = trade({ id: 1, symbol: 'USDJPY', type: 'sell', volume: '0.2', price: '162.738', profit: '-1.47' });
const open = (time: number = quote.time) =>
  new LiveProfits({ read: (name) => (name === quote.symbol ? { ...quote, time } : undefined), subscribe: () => () => undefined }, () => ({
    contract: decimal(100_000),
    conversion,
  }));

describe('the profit of a part', () => {
  it.each([
    ['as the broker books it', quote.time, '0.07', '-1.47', '-0.52'],
    ['with its share of the charges, rounded by itself', quote.time, '0.1', '-1.48', '-0.75'],
    ['of the whole, while there is no fresh price', 0, '0.07', '-1.47', '-0.51'],
    ['and of all of it', quote.time, '0.2', '-1.47', '-1.47'],
  ])('%s', (_, time, volume, profit, expected) => {
    const profits = open(time);
    for (let list = 0; list < 2; list++) profits.take([{ ...sold, profit: decimal(profit) }]);
    expect(profits.readPart(1, decimal(volume))?.toFixed(2)).toBe(expected);
  });
});

it.each([
  ['from the first list on', quote.time, '-0.03'],
  ['not without a fresh price', 0, undefined],
])('knows the charges of a trade %s', (_, time, charges) => {
  const profits = open(time);
  profits.take([{ ...sold, profit: decimal('-1.50') }]);
  expect(profits.readCharges(1)?.toFixed(2)).toBe(charges);
});

describe('while prices move', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.stubGlobal('requestAnimationFrame', (run: () => void) => setTimeout(run));
  });
  afterEach(() => void vi.useRealTimers());

  const start = () => {
    const book = new QuoteBook();
    const valuation = { contract: decimal(100_000), conversion: { steps: [], digits: 2 } };
    let isLive = true;
    const profits = new LiveProfits(book, () => (isLive ? valuation : undefined));
    return {
      profits,
      setLive: (value: boolean) => {
        isLive = value;
      },
      shown: () => profits.read(1)?.toNumber(),
      quotes: (bid: string, symbols: readonly string[] = ['EURUSD']) => {
        for (const symbol of symbols) book.write({ ...quote, symbol, bid, ask: bid });
        vi.advanceTimersByTime(500);
      },
      lists: (...figures: number[]) => {
        for (const profit of figures) {
          profits.take([trade({ id: 1, price: '1.08', profit: String(profit) })]);
          vi.advanceTimersByTime(500);
        }
      },
    };
  };

  it('matches the price on screen, not a newer one that the lists already know, unless the quotes stop', () => {
    const { profits, shown, quotes, lists } = start();
    quotes('1.081');
    lists(10, 10, 10, 10);
    profits.subscribe(1, () => undefined);
    lists(20);
    expect(shown()).toBe(10);
    quotes('1.083');
    expect(shown()).toBe(30);
    // A new connection gets several lists at once.
    for (let list = 0; list < 3; list++) profits.take([trade({ id: 1, price: '1.08', profit: '40' })]);
    expect(shown()).toBe(30);
    lists(50, 60, 70);
    expect(shown()).toBe(70);
  });

  it('leaves the price from before a pause, also if the pair that converts the profit returns last', () => {
    const { profits, shown, quotes, lists, setLive } = start();
    quotes('1.081');
    lists(10, 10);
    profits.subscribe(1, () => undefined);
    setLive(false);
    quotes('1.085');
    setLive(true);
    lists(50);
    expect(shown()).toBe(50);
  });

  it('contains swaps and commission, also those of a moment ago', () => {
    const { profits, shown, quotes, lists } = start();
    profits.subscribe('', () => undefined);
    lists(7.5);
    quotes('1.081');
    expect(shown()).toBe(7.5);
    // The first figure after the price may belong to another one.
    lists(9.5);
    expect(shown()).toBe(9.5);
    lists(7.5, 7.5, 17.5);
    expect(shown()).toBe(7.5);
    quotes('1.082');
    expect(shown()).toBe(17.5);
    // A night passes while the price rests, and it moves on before the broker's next figure.
    lists(17.5, 17.5, 11.4, 11.4, 11.4, 11.4, 11.4);
    quotes('1.083');
    expect(shown()).toBe(21.4);
    // It passes while the price moves, and some figures belong to a newer price.
    for (const [bid, ...figures] of [
      ['1.084', 25.3, 35.3],
      ['1.085', 35.3],
      ['1.084', 25.3, 15.3],
      ['1.083', 15.3, 15.3, 15.3],
    ] as const) {
      quotes(bid);
      lists(...figures);
    }
    quotes('1.081');
    expect(shown()).toBe(-4.7);
  });

  it('adds up all trades once for all prices that change together', async () => {
    const { profits, quotes } = start();
    const symbols = ['EURUSD', 'GBPUSD', 'AUDUSD'];
    quotes('1.08', symbols);
    for (let list = 0; list < 2; list++) profits.take(symbols.map((symbol, id) => trade({ id, symbol, price: '1.08' })));
    const totals: (number | undefined)[] = [];
    profits.total.subscribe(() => totals.push(profits.total.read()?.toNumber()));
    quotes('1.081', symbols);
    await Promise.resolve();
    expect(totals).toEqual([30]);
  });
});
