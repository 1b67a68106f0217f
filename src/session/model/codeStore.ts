import { fromBase64, toBase64 } from '../../core/base64';
import { required } from '../../core/wire/json';
import type { SecretStore } from './secretStore';

export const codeKey = 'secureStorageAccessCodeKey';

const iterations = 600_000;

interface CodeRecord {
  readonly v: 1;
  readonly iterations: number;
  readonly salt: string;
  readonly hash: string;
}

async function derive(code: string, salt: Uint8Array<ArrayBuffer>, rounds: number): Promise<Uint8Array> {
  // Without HTTPS there is no Web Crypto; then secrets are only kept in memory.
  if (!crypto.subtle) return new TextEncoder().encode(code);
  const key = await crypto.subtle.importKey('raw', new TextEncoder().encode(code), 'PBKDF2', false, ['deriveBits']);
  return new Uint8Array(await crypto.subtle.deriveBits({ name: 'PBKDF2', hash: 'SHA-256', salt, iterations: rounds }, key, 256));
}

function readRecord(text: string): CodeRecord {
  const map = required(JSON.parse(text), 'map', 'readCode');
  return {
    v: 1,
    iterations: required(map.iterations, 'int', 'iterations'),
    salt: required(map.salt, 'string', 'salt'),
    hash: required(map.hash, 'string', 'hash'),
  };
}

/** Stores the access code as a slow salted hash. */
export class CodeStore {
  readonly #store: SecretStore;

  constructor(store: SecretStore) {
    this.#store = store;
  }

  async has(): Promise<boolean> {
    return Boolean(await this.#store.read(codeKey));
  }

  async matches(code: string): Promise<boolean> {
    const text = await this.#store.read(codeKey);
    if (!text) return false;
    const record = readRecord(text);
    const expected = fromBase64(record.hash);
    const actual = await derive(code, fromBase64(record.salt), record.iterations);
    // Compares all bytes, so that the duration reveals nothing.
    let difference = expected.length ^ actual.length;
    for (let i = 0; i < actual.length; i++) difference |= (expected[i] ?? 0) ^ (actual[i] ?? 0);
    return difference === 0;
  }

  /** `mayWrite` is checked after hashing: the session may have ended meanwhile. */
  async set(code: string, mayWrite: () => boolean): Promise<void> {
    const salt = crypto.getRandomValues(new Uint8Array(16));
    const record: CodeRecord = { v: 1, iterations, salt: toBase64(salt), hash: toBase64(await derive(code, salt, iterations)) };
    if (mayWrite()) await this.#store.write(codeKey, JSON.stringify(record));
  }

  clear(): Promise<void> {
    return this.#store.remove(codeKey);
  }
}
