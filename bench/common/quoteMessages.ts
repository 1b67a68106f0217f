import { message, type Script } from './script';
import { wanderingPrices } from './wanderingPrices';

/** Length of the script in milliseconds; it repeats. */
const length = 8000;

type Bids = ReadonlyMap<string, string>;

/** Messages with the given number of quotes a second; `onMessage` gets the current quotes after each. */
export function quoteMessages(
  names: readonly string[],
  rate: number,
  every: number,
  onMessage?: (bids: Bids) => void,
): Script['streams'][number] {
  const next = wanderingPrices(names);
  const bids = new Map<string, string>();
  const quotes = Array.from({ length: Math.round((rate * every) / 1000) });
  const messages = Array.from({ length: length / every }, () => {
    const records = quotes.map(() => ({ ...next(), t: '2026-03-02T09:30:12Z', d: 5 }));
    for (const { s, b } of records) bids.set(s, b);
    onMessage?.(bids);
    return message('SendQuotes', records);
  });
  return { every, messages };
}
