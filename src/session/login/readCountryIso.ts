/** Country in a link, sent as a JSON record. Undefined if unreadable. */
export function readCountryIso(text: string | undefined): string | undefined {
  try {
    const record: unknown = JSON.parse(text ?? '');
    if (typeof record !== 'object' || record === null) return undefined;
    const code = 'shortCode' in record ? record.shortCode : 'isoCode' in record ? record.isoCode : undefined;
    return typeof code === 'string' && /^[a-z]{2}$/i.test(code) ? code : undefined;
  } catch {
    return undefined;
  }
}
