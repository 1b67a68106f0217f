import type { SecureStore } from '../../backend/storage/secureStore';
import { fromBase64, toBase64 } from '../../core/base64';
import type { Logger } from '../../core/log/logger';
import { optional, required } from '../../core/wire/json';
import { appName } from '../../l10n/brand';
import { type SealKey, seal, unseal } from './sealed';
import type { SecretStore } from './secretStore';

export const biometricCredentialKey = 'secureStorageBiometricCredentialKey';

/** Stored for the credential. */
interface Enrolment {
  readonly id: string;
  /** The key of the session's secrets. */
  readonly key: string;
  /** Missing if the authenticator derives no secrets (`prf`): then only the device's key protects `key`. */
  readonly salt?: string | undefined;
}

const random = (length: number): Uint8Array<ArrayBuffer> => crypto.getRandomValues(new Uint8Array(length));

const timeout = 60_000;

function readEnrolment(text: string): Enrolment {
  const map = required(JSON.parse(text), 'map', 'readEnrolment');
  return { id: required(map.id, 'string', 'id'), key: required(map.key, 'string', 'key'), salt: optional(map.salt, 'string') };
}

const asBytes = (source: BufferSource): SealKey =>
  ArrayBuffer.isView(source) ? new Uint8Array(source.buffer, source.byteOffset, source.byteLength).slice() : new Uint8Array(source);

/** The secret that the authenticator has derived from the salt. */
const secretOf = (credential: PublicKeyCredential): SealKey | undefined => {
  const first = credential.getClientExtensionResults().prf?.results?.first;
  return first && asBytes(first);
};

/** Biometric unlock by the platform authenticator. */
export class Biometrics {
  readonly #secrets: SecretStore;
  readonly #device: Pick<SecureStore, 'sign'>;
  readonly #log: Logger;

  constructor(secrets: SecretStore, device: Pick<SecureStore, 'sign'>, log: Logger) {
    this.#secrets = secrets;
    this.#device = device;
    this.#log = log;
  }

  async isAvailable(): Promise<boolean> {
    if (typeof PublicKeyCredential === 'undefined') return false;
    return PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable().catch(() => false);
  }

  /** A credential is stored and the authenticator is available. */
  async isEnrolled(): Promise<boolean> {
    return Boolean(await this.#secrets.read(biometricCredentialKey)) && (await this.isAvailable());
  }

  /** Creates a credential that opens `key`. Returns the entry to store; undefined if the user or device refused. */
  async enrol(key: SealKey): Promise<string | undefined> {
    const salt = random(32);
    const credential = await this.#ask(() =>
      navigator.credentials.create({
        publicKey: {
          challenge: random(32),
          rp: { name: appName },
          // The authenticator displays this name, so it must not identify the user.
          user: { id: random(16), name: appName, displayName: appName },
          pubKeyCredParams: [
            { type: 'public-key', alg: -7 },
            { type: 'public-key', alg: -257 },
          ],
          authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required', residentKey: 'discouraged' },
          extensions: { prf: { eval: { first: salt } } },
          timeout,
        },
      }),
    );
    if (!credential) return undefined;
    const id = toBase64(new Uint8Array(credential.rawId));
    if (!credential.getClientExtensionResults().prf?.enabled) return JSON.stringify({ id, key: toBase64(key) } satisfies Enrolment);
    // Many authenticators derive secrets only when they verify the user, so the user is asked once more.
    const secret = secretOf(credential) ?? (await this.#derive(id, salt));
    if (!secret) return undefined;
    const sealed = await seal(toBase64(key), await this.#device.sign(secret));
    return JSON.stringify({ id, key: sealed, salt: toBase64(salt) } satisfies Enrolment);
  }

  /** The key of the session's secrets; undefined if the user or device refused. */
  async open(): Promise<SealKey | undefined> {
    const text = await this.#secrets.read(biometricCredentialKey);
    if (!text) return undefined;
    const { id, key, salt } = readEnrolment(text);
    if (salt === undefined) return (await this.#verify(id)) && fromBase64(key);
    const secret = await this.#derive(id, fromBase64(salt));
    const opened = secret && (await unseal(key, await this.#device.sign(secret)));
    return opened === undefined ? undefined : fromBase64(opened);
  }

  async #derive(id: string, salt: SealKey): Promise<SealKey | undefined> {
    const credential = await this.#verify(id, { prf: { eval: { first: salt } } });
    return credential && secretOf(credential);
  }

  #verify(id: string, extensions: AuthenticationExtensionsClientInputs = {}): Promise<PublicKeyCredential | undefined> {
    return this.#ask(() =>
      navigator.credentials.get({
        publicKey: {
          challenge: random(32),
          allowCredentials: [{ type: 'public-key', id: fromBase64(id), transports: ['internal'] }],
          userVerification: 'required',
          extensions,
          timeout,
        },
      }),
    );
  }

  /** A refusal and a timeout cannot be distinguished. Either way the access code remains. */
  async #ask(question: () => Promise<Credential | null>): Promise<PublicKeyCredential | undefined> {
    try {
      const answer = await question();
      return answer instanceof PublicKeyCredential ? answer : undefined;
    } catch (error) {
      this.#log.info(`Biometrics refused: ${error instanceof Error ? error.name : ''}`, 'AuthService');
      return undefined;
    }
  }
}
