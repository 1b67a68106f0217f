import { fromBase64, toBase64 } from '../../core/base64';
import type { Logger } from '../../core/log/logger';
import type { SecretStore } from './secretStore';

export const biometricCredentialKey = 'secureStorageBiometricCredentialKey';

const random = (length: number): Uint8Array<ArrayBuffer> => crypto.getRandomValues(new Uint8Array(length));

const timeout = 60_000;

/** Biometric unlock by the platform authenticator. */
export class Biometrics {
  readonly #secrets: SecretStore;
  readonly #log: Logger;

  constructor(secrets: SecretStore, log: Logger) {
    this.#secrets = secrets;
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

  /** Creates a credential and returns its id; undefined if the user or device refused. */
  async enrol(): Promise<string | undefined> {
    return this.#ask(async () => {
      const credential = await navigator.credentials.create({
        publicKey: {
          challenge: random(32),
          rp: { name: 'QRV' },
          // The authenticator displays this name, so it must not identify the user.
          user: { id: random(16), name: 'QRV', displayName: 'QRV' },
          pubKeyCredParams: [
            { type: 'public-key', alg: -7 },
            { type: 'public-key', alg: -257 },
          ],
          authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required', residentKey: 'discouraged' },
          timeout,
        },
      });
      return credential instanceof PublicKeyCredential ? toBase64(new Uint8Array(credential.rawId)) : undefined;
    });
  }

  async verify(): Promise<boolean> {
    const id = await this.#secrets.read(biometricCredentialKey);
    if (!id) return false;
    const answer = await this.#ask(() =>
      navigator.credentials.get({
        publicKey: {
          challenge: random(32),
          allowCredentials: [{ type: 'public-key', id: fromBase64(id), transports: ['internal'] }],
          userVerification: 'required',
          timeout,
        },
      }),
    );
    return answer instanceof PublicKeyCredential;
  }

  /** A refusal and a timeout cannot be distinguished. Either way the access code remains. */
  async #ask<Answer>(question: () => Promise<Answer>): Promise<Answer | undefined> {
    try {
      return await question();
    } catch (error) {
      this.#log.info(`Biometrics refused: ${error instanceof Error ? error.name : ''}`, 'AuthService');
      return undefined;
    }
  }
}
