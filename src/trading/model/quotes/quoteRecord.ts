/** The price of an instrument as the trading server sends it. */
export interface QuoteRecord {
  readonly s: string;
  readonly t: string;
  readonly b: string;
  readonly a: string;
}

const isPrice = (value: unknown): boolean => typeof value === 'string' && /^\d{1,15}(\.\d{1,15})?$/.test(value);

/** Thousands a second come through here. */
export function isQuoteRecord(value: unknown): value is QuoteRecord {
  if (typeof value !== 'object' || value === null) return false;
  const { s, t, b, a } = value as { readonly [Key in keyof QuoteRecord]?: unknown };
  return typeof s === 'string' && typeof t === 'string' && isPrice(b) && isPrice(a);
}
