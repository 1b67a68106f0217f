/** The parts of an address; none of what is no address. Phones that get no newer system know no `URL.canParse`. */
export function urlOf(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}
