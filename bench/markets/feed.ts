import { messagesASecond, quoteMessages, symbolNames } from '../common/quoteMessages';

/** A record of the trading hub's `SendQuotes`. */
export interface QuoteRecord {
  readonly s: string;
  readonly t: string;
  readonly b: string;
  readonly a: string;
  readonly d: number;
}

export type TakeQuotes = (records: readonly QuoteRecord[]) => void;

export const names = symbolNames(60);

const makeMessages = (size: number) => quoteMessages(names, size, (s, b, a): QuoteRecord => ({ s, t: '2026-03-02T09:30:12Z', b, a, d: 5 }));

/** Sends so many quotes a second, in the messages of a busy hub, until the returned function is called. */
export function stream(rate: number, take: TakeQuotes): () => void {
  const messages = makeMessages(Math.round(rate / messagesASecond));
  let next = 0;
  const timer = setInterval(() => take(messages[next++ % messages.length] ?? []), 1000 / messagesASecond);
  return () => clearInterval(timer);
}

/** As many quotes as asked for, as fast as frames allow. */
export async function rush(count: number, take: TakeQuotes): Promise<void> {
  const messages = makeMessages(500);
  for (let sent = 0, next = 0; sent < count; ) {
    for (let i = 0; i < 40 && sent < count; i++, sent += 500) take(messages[next++ % messages.length] ?? []);
    await new Promise(requestAnimationFrame);
  }
}
