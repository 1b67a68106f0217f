/** A record of the trading hub's `SendQuotes`. */
export interface QuoteRecord {
  readonly s: string;
  readonly t: string;
  readonly b: string;
  readonly a: string;
  readonly d: number;
}

export type TakeQuotes = (records: readonly QuoteRecord[]) => void;

export const names: readonly string[] = Array.from({ length: 60 }, (_, index) => `SYM${String(index).padStart(3, '0')}`);

const digits = 5;
const messagesASecond = 50;
const madeMessages = 400;

/** Prices that wander; made before the measurement, so that making them costs neither side anything. */
function makeMessages(size: number): readonly (readonly QuoteRecord[])[] {
  let seed = 7;
  const random = (): number => {
    seed = (seed * 16807) % 2147483647;
    return seed / 2147483647;
  };
  const prices = names.map((_, index) => 100_000 + index * 1000);
  const t = '2026-03-02T09:30:12Z';
  let next = 0;
  return Array.from({ length: madeMessages }, () =>
    Array.from({ length: size }, () => {
      const index = next++ % names.length;
      const price = (prices[index] ?? 0) + Math.round(random() * 20 - 10);
      prices[index] = price;
      return {
        s: names[index] ?? '',
        t,
        b: (price / 10 ** digits).toFixed(digits),
        a: ((price + 12) / 10 ** digits).toFixed(digits),
        d: digits,
      };
    }),
  );
}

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
