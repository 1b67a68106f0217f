import { fromBase64, toBase64 } from '../../core/base64';

export type SealKey = Uint8Array<ArrayBuffer>;

const ivLength = 12;

export const newSealKey = (): SealKey => crypto.getRandomValues(new Uint8Array(32));

const importKey = (key: SealKey): Promise<CryptoKey> => crypto.subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt', 'decrypt']);

/** Without HTTPS there is no Web Crypto. Then secrets stay in memory, where the key only has to be compared. */
const openPrefix = (key: SealKey): string => `${toBase64(key)} `;

/** Encrypts a text, so that only the same key can read it. */
export async function seal(text: string, key: SealKey): Promise<string> {
  if (!crypto.subtle) return openPrefix(key) + text;
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await importKey(key), new TextEncoder().encode(text));
  return toBase64(new Uint8Array([...iv, ...new Uint8Array(data)]));
}

/** Undefined if the text was sealed with another key. */
export async function unseal(sealed: string, key: SealKey): Promise<string | undefined> {
  if (!crypto.subtle) return sealed.startsWith(openPrefix(key)) ? sealed.slice(openPrefix(key).length) : undefined;
  try {
    const bytes = fromBase64(sealed);
    const iv = bytes.slice(0, ivLength);
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, await importKey(key), bytes.slice(ivLength)));
  } catch {
    return undefined;
  }
}
