import { isObject, jsonDecode } from '../../core/wire/json';

/** Country in a link, sent as a JSON record. Undefined if unreadable. */
export function readCountryIso(text: string | undefined): string | undefined {
  const record = jsonDecode(text);
  if (!isObject(record)) return undefined;
  const code = 'shortCode' in record ? record.shortCode : record.isoCode;
  return typeof code === 'string' && /^[a-z]{2}$/i.test(code) ? code : undefined;
}
