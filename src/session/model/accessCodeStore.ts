import { localNotes } from '../../backend/storage/localNotes';
import type { SecureStore } from '../../backend/storage/secureStore';
import { fromBase64, toBase64 } from '../../core/base64';
import { optional, required } from '../../core/wire/json';
import { type SealKey, seal, unseal } from './sealed';
import type { SecretStore } from './secretStore';

export const accessCodeKey = 'secureStorageAccessCodeKey';

type Device = Pick<SecureStore, 'sign' | 'canSignAgain'>;

const setAtKey = 'accessCodeSetAt';
const usualIterations = 600_000;

interface CodeRecord {
  readonly v: 2;
  readonly iterations: number;
  readonly salt: string;
  /** The key of the session's secrets, encrypted with the access code. */
  readonly key: string;
}

async function derive(code: string, salt: Uint8Array<ArrayBuffer>, iterations: number): Promise<SealKey> {
  const bytes = new TextEncoder().encode(code);
  // Without HTTPS there is no Web Crypto; then secrets are only kept in memory.
  if (!crypto.subtle) return bytes;
  const key = await crypto.subtle.importKey('raw', bytes, 'PBKDF2', false, ['deriveBits']);
  return new Uint8Array(await crypto.subtle.deriveBits({ name: 'PBKDF2', hash: 'SHA-256', salt, iterations }, key, 256));
}

function readRecord(text: string): CodeRecord {
  const map = required(JSON.parse(text), 'map', 'readCode');
  return {
    v: 2,
    iterations: required(map.iterations, 'int', 'iterations'),
    salt: required(map.salt, 'string', 'salt'),
    key: required(map.key, 'string', 'key'),
  };
}

/**
 * Stores the key of the session's secrets, encrypted with the access code. The code itself is stored nowhere: a wrong one
 * cannot decrypt, and each guess takes time.
 */
export class AccessCodeStore {
  readonly #store: SecretStore;
  readonly #device: Device;
  readonly #iterations: number;

  constructor(store: SecretStore, device: Device, iterations = usualIterations) {
    this.#store = store;
    this.#device = device;
    this.#iterations = iterations;
  }

  /**
   * False also if the device has lost its key: then no code can be the right one. Or if the user has set a later code while the database
   * failed: then the stored one must not open the app any more.
   */
  async has(): Promise<boolean> {
    const text = await this.#store.read(accessCodeKey);
    if (!text) return false;
    const { setAt } = required(JSON.parse(text), 'map', 'hasCode');
    const isLatest = (optional(setAt, 'int', 'setAt') ?? 0) >= Number(localNotes.read(setAtKey) ?? 0);
    return isLatest && this.#device.canSignAgain();
  }

  /** The key of the secrets; undefined if the code is wrong. */
  async open(code: string): Promise<SealKey | undefined> {
    const text = await this.#store.read(accessCodeKey);
    if (!text) return undefined;
    const { key, salt, iterations } = readRecord(text);
    const opened = await unseal(key, await this.#device.sign(await derive(code, fromBase64(salt), iterations)));
    return opened === undefined ? undefined : fromBase64(opened);
  }

  /** `mayWrite` is checked after the slow derivation: the session may have ended meanwhile. */
  async set(code: string, key: SealKey, mayWrite: () => boolean): Promise<void> {
    const salt = crypto.getRandomValues(new Uint8Array(16));
    const codeBits = await this.#device.sign(await derive(code, salt, this.#iterations));
    const sealed = await seal(toBase64(key), codeBits);
    if (!mayWrite()) return;
    const record: CodeRecord = { v: 2, iterations: this.#iterations, salt: toBase64(salt), key: sealed };
    const setAt = Date.now();
    await this.#store.write(accessCodeKey, JSON.stringify({ ...record, setAt }));
    localNotes.write(setAtKey, String(setAt));
  }

  clear(): Promise<void> {
    return this.#store.remove(accessCodeKey);
  }
}
