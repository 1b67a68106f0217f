import { describe, expect, it, vi } from 'vitest';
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
    ['as the broker books it', quote.time, '0.07', '-0.52'],
    ['of the whole, while there is no fresh price', 0, '0.07', '-0.51'],
    ['and of all of it', quote.time, '0.2', '-1.47'],
  ])('%s', (_, time, volume, expected) => {
    const profits = open(time);
    profits.take([sold]);
    expect(profits.readPart(1, decimal(volume))?.toString()).toBe(expected);
  });
});

it('matches the price on screen, not a newer one, unless its quotes stop', () => {
  const book = new QuoteBook();
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => run());
  const tell = (bid: string) => book.write({ ...quote, symbol: 'EURUSD', bid, ask: bid });
  const bought = (profit: string) => trade({ id: 1, price: '1.08', profit });
  const profits = new LiveProfits(book, () => ({ contract: decimal(100_000), conversion: { steps: [], digits: 2 } }));
  const shown = () => profits.read(1)?.toString();
  tell('1.081');
  profits.take([bought('20')]);
  expect(shown()).toBe('20');
  profits.subscribe(1, () => undefined);
  expect(shown()).toBe('10');
  profits.take([bought('30')]);
  expect(shown()).toBe('10');
  tell('1.083');
  expect(shown()).toBe('30');
  for (const profit of ['40', '50', '60']) profits.take([bought(profit)]);
  expect(shown()).toBe('60');
});
