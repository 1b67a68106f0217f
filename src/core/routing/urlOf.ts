/** Undefined for an invalid address. `URL.canParse` is missing on older phones. */
export function urlOf(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}
