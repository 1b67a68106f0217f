/** A quote in the trading server's format. */
export interface QuoteRecord {
  readonly s: string;
  readonly t: string;
  readonly b: string;
  readonly a: string;
}

const isPrice = (value: unknown): boolean => typeof value === 'string' && /^\d{1,15}(\.\d{1,15})?$/.test(value);

/** Runs thousands of times a second. */
export function isQuoteRecord(value: unknown): value is QuoteRecord {
  if (typeof value !== 'object' || value === null) return false;
  const { s, t, b, a } = value as { readonly [Key in keyof QuoteRecord]?: unknown };
  return typeof s === 'string' && typeof t === 'string' && isPrice(b) && isPrice(a);
}
