/** Browsers do not know coins, and give them two decimals. */
const digits = new Map(['BTC', 'ETH', 'LTC', 'BCH'].map((coin) => [coin, 8]));

/** Number of decimals in which amounts of a currency are booked: none for yen, three for dinars. */
export function currencyDigits(currency: string): number {
  let known = digits.get(currency);
  if (known === undefined) {
    // Other texts, such as signs, are no currency codes.
    const isCode = /^[A-Z]{3}$/.test(currency);
    const options = isCode ? new Intl.NumberFormat('en', { style: 'currency', currency }).resolvedOptions() : undefined;
    known = options?.maximumFractionDigits ?? 2;
    digits.set(currency, known);
  }
  return known;
}
