import { repeatable } from './repeatable';

const currencies = ['EUR', 'GBP', 'USD', 'CHF', 'AUD', 'NZD', 'CAD', 'JPY', 'NOK'];
const pairs = currencies.flatMap((base) => currencies.filter((quoted) => quoted !== base).map((quoted) => base + quoted));

/** Currency pairs, because their rows are the most expensive to render. */
export const symbolNames = (count: number): readonly string[] => pairs.slice(0, count);

export const openPrice = (symbol: number): number => 1 + symbol / 100;

/** Generates quotes, one instrument after another. */
export function wanderingPrices(names: readonly string[]) {
  const random = repeatable();
  const points = names.map((_, index) => Math.round(openPrice(index) * 100_000));
  const text = (price: number): string => (price / 100_000).toFixed(5);
  let next = 0;
  return () => {
    const index = next++ % names.length;
    const price = (points[index] ?? 0) + Math.round(random() * 20 - 10);
    points[index] = price;
    return { s: names[index] ?? '', b: text(price), a: text(price + 12) };
  };
}
