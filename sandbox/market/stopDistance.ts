import type { Instrument } from './instruments';

const free: ReadonlySet<string> = new Set(['BTCUSD', 'XAUUSD']);

/** Distance in ticks that the app's forms must keep between the market and a stop or pending price. Many brokers ask for none. */
export const stopDistance = ({ code, category, spread }: Pick<Instrument, 'code' | 'category' | 'spread'>): number =>
  category.name === 'indices' || free.has(code) ? 0 : 2 * spread;
