import { message, type Script } from './script';
import { wanderingPrices } from './wanderingPrices';

/** Milliseconds between two messages of a busy hub. */
export const quotesEvery = 20;
const count = 400;

type Bids = ReadonlyMap<string, string>;

/** So many quotes a second; `onMessage` hears after each message what stands now. */
export function quoteMessages(names: readonly string[], rate: number, onMessage?: (bids: Bids) => void): Script['streams'][number] {
  const next = wanderingPrices(names);
  const bids = new Map<string, string>();
  const quotes = Array.from({ length: Math.round((rate * quotesEvery) / 1000) });
  const messages = Array.from({ length: count }, () => {
    const records = quotes.map(() => ({ ...next(), t: '2026-03-02T09:30:12Z', d: 5 }));
    for (const { s, b } of records) bids.set(s, b);
    onMessage?.(bids);
    return message('SendQuotes', records);
  });
  return { every: quotesEvery, messages };
}
