import type { Quote } from '../../src/trading/instruments/quoteBook';

/** What both pages are fed with. */
export interface Feed {
  readonly quotes: (quotes: readonly Quote[]) => void;
  /** Twice a second the broker repeats all open trades with their profits. */
  readonly orders: () => void;
}

export const names: readonly string[] = Array.from({ length: 40 }, (_, index) => `SYM${String(index).padStart(3, '0')}`);
export const tradesOfEach = 5;
export const openPrice = (symbol: number): number => 1 + symbol / 100;

const messagesASecond = 50;

/** Prices that wander; made before the measurement, so that making them costs neither side anything. */
function makeMessages(size: number): readonly (readonly Quote[])[] {
  let seed = 7;
  const random = (): number => {
    seed = (seed * 16807) % 2147483647;
    return seed / 2147483647;
  };
  const prices = names.map((_, index) => Math.round(openPrice(index) * 100_000));
  let next = 0;
  return Array.from({ length: 400 }, () =>
    Array.from({ length: size }, (): Quote => {
      const index = next++ % names.length;
      const price = (prices[index] ?? 0) + Math.round(random() * 20 - 10);
      prices[index] = price;
      const [bid, ask] = [(price / 100_000).toFixed(5), ((price + 12) / 100_000).toFixed(5)];
      return { symbol: names[index] ?? '', bid, ask, time: 1, bidMove: 1, askMove: 1 };
    }),
  );
}

export function stream(rate: number, { quotes, orders }: Feed): () => void {
  const messages = makeMessages(Math.round(rate / messagesASecond));
  let next = 0;
  const timers = [setInterval(() => quotes(messages[next++ % messages.length] ?? []), 1000 / messagesASecond), setInterval(orders, 500)];
  return () => timers.forEach(clearInterval);
}
