import { repeatable } from './repeatable';

export const messagesASecond = 50;

export const symbolNames = (count: number): readonly string[] =>
  Array.from({ length: count }, (_, index) => `SYM${String(index).padStart(3, '0')}`);

export const openPrice = (symbol: number): number => 1 + symbol / 100;

/** Prices that wander; made before the measurement, so that making them costs neither side anything. */
export function quoteMessages<Quote>(
  names: readonly string[],
  size: number,
  quoteOf: (name: string, bid: string, ask: string) => Quote,
): readonly (readonly Quote[])[] {
  const random = repeatable();
  const points = names.map((_, index) => Math.round(openPrice(index) * 100_000));
  const text = (price: number): string => (price / 100_000).toFixed(5);
  let next = 0;
  return Array.from({ length: 400 }, () =>
    Array.from({ length: size }, () => {
      const index = next++ % names.length;
      const price = (points[index] ?? 0) + Math.round(random() * 20 - 10);
      points[index] = price;
      return quoteOf(names[index] ?? '', text(price), text(price + 12));
    }),
  );
}
