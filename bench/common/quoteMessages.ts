import { message, type Script } from './script';
import { wanderingPrices } from './wanderingPrices';

/** Milliseconds between two messages of a busy hub. */
const every = 20;

/** So many quotes a second. */
export function quoteMessages(names: readonly string[], rate: number): Script['streams'][number] {
  const next = wanderingPrices(names);
  const size = Math.round((rate * every) / 1000);
  const quotes = () => Array.from({ length: size }, () => ({ ...next(), t: '2026-03-02T09:30:12Z', d: 5 }));
  return { every, messages: Array.from({ length: 400 }, () => message('SendQuotes', quotes())) };
}
