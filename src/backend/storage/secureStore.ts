import type { Logger } from '../../core/log/logger';
import { MemoryTables } from './memoryTables';
import type { Tables } from './tables';

const tag = 'SecureStore';

const bytes = (text: string): Uint8Array<ArrayBuffer> => new TextEncoder().encode(text);

interface SecureEntry {
  readonly iv: Uint8Array<ArrayBuffer>;
  readonly data: ArrayBuffer;
}

const isEntry = (value: unknown): value is SecureEntry => typeof value === 'object' && value !== null && 'iv' in value && 'data' in value;

interface KeyForm {
  readonly name: string;
  readonly algorithm: AesKeyGenParams | HmacKeyGenParams;
  readonly usages: readonly KeyUsage[];
}

const encryption: KeyForm = { name: 'device', algorithm: { name: 'AES-GCM', length: 256 }, usages: ['encrypt', 'decrypt'] };
const signature: KeyForm = { name: 'signature', algorithm: { name: 'HMAC', hash: 'SHA-256' }, usages: ['sign'] };

const isKey = (stored: unknown, { algorithm, usages }: KeyForm): stored is CryptoKey =>
  stored instanceof CryptoKey && stored.algorithm.name === algorithm.name && usages.every((usage) => stored.usages.includes(usage));

/**
 * Secrets of the session, encrypted with a key that no script can export. Any script of the page can use it, and copied files of the
 * browser contain it, so this protects copied entries only.
 */
export class SecureStore {
  readonly #tables: Tables;
  readonly #log: Logger;
  /** Nothing is encrypted, and nothing written to the disk. */
  readonly #isPlain: boolean;
  readonly #keys = new Map<string, Promise<CryptoKey>>();
  /** Made by this tab, and perhaps not stored yet. */
  readonly #fresh = new Map<string, CryptoKey>();

  constructor(tables: Tables, log: Logger) {
    // Without HTTPS there is no Web Crypto.
    this.#isPlain = !globalThis.crypto?.subtle;
    this.#tables = this.#isPlain ? new MemoryTables() : tables;
    this.#log = log;
    if (this.#isPlain) log.warning('This address is not secure: secrets stay in memory, a reload asks for a new sign-in', tag);
  }

  async read(key: string): Promise<string | undefined> {
    const entry = await this.#tables.get('secure', key);
    if (entry === undefined) return undefined;
    if (this.#isPlain) return String(entry);
    // Outside `try`: if the key cannot be read right now, the entry is still valid and must not be deleted.
    const deviceKey = await this.#deviceKey(encryption);
    try {
      if (!isEntry(entry)) throw new Error('Not an encrypted entry');
      return new TextDecoder().decode(await crypto.subtle.decrypt(this.#method(key, entry.iv), deviceKey, entry.data));
    } catch (error) {
      this.#log.exception(`The entry ${key} cannot be decrypted and is deleted`, error, tag);
      await this.remove(key);
      return undefined;
    }
  }

  /** A failed write rejects; all other entries stay as they are. */
  async write(key: string, value: string): Promise<void> {
    if (this.#isPlain) return this.#tables.change([{ table: 'secure', key, value }]);
    // Without its key, a stored access code would never be right again.
    if (this.#fresh.has(signature.name)) await this.#deviceKey(signature);
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(this.#method(key, iv), await this.#deviceKey(encryption), bytes(value));
    await this.#tables.change([{ table: 'secure', key, value: { iv, data } satisfies SecureEntry }]);
  }

  remove(key: string): Promise<void> {
    return this.#tables.change([{ table: 'secure', key }]);
  }

  /** Turns a secret into a key that nobody can derive from it without the device's key. */
  async sign(secret: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
    if (this.#isPlain) return secret;
    const key = await this.#deviceKey(signature).catch((error: unknown) => {
      const fresh = this.#fresh.get(signature.name);
      if (!fresh) throw error;
      // What it protects is only in memory, too.
      this.#log.exception('The key of the access code cannot be stored', error, tag);
      return fresh;
    });
    return new Uint8Array(await crypto.subtle.sign('HMAC', key, secret));
  }

  /** False if the key is lost: `sign` then uses a new one, with which nothing signed before can be compared. */
  async canSignAgain(): Promise<boolean> {
    return this.#isPlain || isKey(await this.#tables.get('keys', signature.name), signature);
  }

  /** The key is authenticated with the data, so that entries cannot be exchanged. */
  #method(key: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
    return { name: 'AES-GCM', iv, additionalData: bytes(key) };
  }

  #deviceKey(form: KeyForm): Promise<CryptoKey> {
    const known = this.#keys.get(form.name);
    if (known) return known;
    const key = this.#findKey(form);
    this.#keys.set(form.name, key);
    key.catch(() => this.#keys.delete(form.name));
    return key;
  }

  async #findKey(form: KeyForm): Promise<CryptoKey> {
    const isUsable = (stored: unknown): stored is CryptoKey => isKey(stored, form);
    const stored = await this.#tables.get('keys', form.name);
    if (isUsable(stored)) return stored;
    const fresh = this.#fresh.get(form.name) ?? (await crypto.subtle.generateKey(form.algorithm, false, form.usages));
    this.#fresh.set(form.name, fresh);
    // Another tab may have been faster. A damaged key is replaced, because nothing could ever be stored with it.
    const kept = await this.#tables.addOnce('keys', form.name, fresh, isUsable);
    return isUsable(kept) ? kept : fresh;
  }
}
