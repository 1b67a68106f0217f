import type { SecureStore } from '../../backend/storage/secureStore';
import { fromBase64, toBase64 } from '../../core/base64';
import type { Logger } from '../../core/log/logger';
import { optional, required } from '../../core/wire/json';
import { appName } from '../../l10n/brand';
import { type SealKey, seal, unseal } from './sealed';
import type { SecretStore } from './secretStore';

export const biometricCredentialKey = 'secureStorageBiometricCredentialKey';

/** A credential that is not in use yet. */
export interface NewCredential {
  /** What to store for it. */
  readonly entry: string;
  /** The authenticator derives no secrets (`prf`): then scripts can open the app without the finger. */
  readonly isWeak: boolean;
}

/** The entry as JSON. */
interface Enrolment {
  readonly id: string;
  /** The key of the session's secrets. */
  readonly key: string;
  /** Missing for a weak credential: then only the device's key protects `key`. */
  readonly salt?: string | undefined;
}

const random = (length: number): Uint8Array<ArrayBuffer> => crypto.getRandomValues(new Uint8Array(length));

const timeout = 60_000;
const purpose = new TextEncoder().encode('biometrics');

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

  /** Creates a credential that opens `key`; undefined if the user or device refused. */
  async enrol(key: SealKey): Promise<NewCredential | undefined> {
    const salt = random(32);
    // Always the same on this device, so that a new credential replaces the earlier one in the user's password manager.
    const id = await this.#device.sign(purpose);
    const credential = await this.#ask(() =>
      navigator.credentials.create({
        publicKey: {
          challenge: random(32),
          rp: { name: appName },
          // The authenticator displays this name, so it must not identify the user.
          user: { id, name: appName, displayName: appName },
          pubKeyCredParams: [
            { type: 'public-key', alg: -7 },
            { type: 'public-key', alg: -257 },
          ],
          // Many phones derive secrets only for credentials in their password manager.
          authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required', residentKey: 'preferred' },
          extensions: { prf: { eval: { first: salt } } },
          timeout,
        },
      }),
    );
    if (!credential) return undefined;
    const credentialId = toBase64(new Uint8Array(credential.rawId));
    const enrolled = (enrolment: Omit<Enrolment, 'id'>): NewCredential => ({
      entry: JSON.stringify({ id: credentialId, ...enrolment } satisfies Enrolment),
      isWeak: enrolment.salt === undefined,
    });
    if (!credential.getClientExtensionResults().prf?.enabled) return enrolled({ key: toBase64(key) });
    // Many authenticators derive secrets only when they verify the user, so the user is asked once more.
    const secret = secretOf(credential) ?? (await this.#derive(credentialId, salt));
    if (!secret) return undefined;
    return enrolled({ key: await seal(toBase64(key), await this.#device.sign(secret)), salt: toBase64(salt) });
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
